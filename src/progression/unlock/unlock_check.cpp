/*
 * Decides whether a module is open and words the reason when it is not. ModelUnlock first asks the
 * set of modules unlocked by the server, then finds the module's config row and passes its
 * condition to CheckUnlock, which picks a function from CndMap by key. MayEnter adds a message for
 * the player when the answer is no. Progress that this layer cannot read itself comes from
 * functions that features register in ConditionUtil.
 */
#include "progression/unlock/unlock_check.h"

#include <map>

#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "economy/resources/currency_manager.h"
#include "engine/data/localisation.h"
#include "net/config/boot_config_manager.h"
#include "progression/guide/guide_manager.h"
#include "progression/player/player_level_handler.h"
#include "progression/unlock/main_game.h"

namespace racer::progression {
namespace {

using net::ConditionCfg;
using net::ConditionType;

// The player's value goes on the left and the configured one on the right. Level 7 against 5
// passes as "greater or equal" but fails with LessEqual.
bool CndAccountLevel(const ConditionCfg& cfg) {
  return ConditionUtil::DoOperator(cfg.Expr, PlayerLevelHandler::GetPlayerLevel(), cfg.Val);
}

// The value comes from a registered function. Until there is one it is 0, so a condition of at
// least 100 stays unmet.
bool CndMaxTrophy(const ConditionCfg& cfg) {
  return ConditionUtil::DoOperator(cfg.Expr, ConditionUtil::GetProgress(cfg.Key), cfg.Val);
}

bool CndClawExp(const ConditionCfg& cfg) {
  return ConditionUtil::DoOperator(cfg.Expr, economy::ResHandler::GetResCnt(core::ResType::ClawExp),
                                   cfg.Val);
}

// Without a GuideManager, all guides count as finished.
bool IsGuideFinished(net::GuidePipelineType type) {
  const auto* const guides = core::Context::FindService<GuideManager>();
  return !guides || guides->IsFinished(type);
}

// With any operator other than Equal, the condition holds until the guide is finished.
bool CndGuideFinish(const ConditionCfg& cfg) {
  return IsGuideFinished(static_cast<net::GuidePipelineType>(cfg.Val)) ==
         (cfg.Expr == net::CndOperatorType::Equal);
}

// A value of 1 holds once the first guide is finished, and any other value holds until then. The
// operator is not used.
bool CndNovice(const ConditionCfg& cfg) {
  return IsGuideFinished(net::GuidePipelineType::FirstTimeGaming) == (cfg.Val == 1);
}

// A new condition type needs an entry here, or CheckUnlock treats it as unmet.
const std::map<ConditionType, bool (*)(const ConditionCfg&)> CndMap{
    {ConditionType::AccountLevel, &CndAccountLevel},
    {ConditionType::MaxTrophy, &CndMaxTrophy},
    {ConditionType::GuideFinish, &CndGuideFinish},
    {ConditionType::ClawExp, &CndClawExp},
    {ConditionType::Novice, &CndNovice}};

// Features register from initialisers of globals in other .cpp files, whose order is not fixed. A
// static inside the function is built on the first call, so the map exists whoever comes first.
std::map<ConditionType, ConditionUtil::Progress>& GetProgressFunctions() {
  static std::map<ConditionType, ConditionUtil::Progress> functions;
  return functions;
}

}  // namespace

// The first registration of a type wins. A second one leaves it in place and returns false.
bool ConditionUtil::RegisterProgress(ConditionType type, Progress progress) {
  return GetProgressFunctions().emplace(type, progress).second;
}

std::int32_t ConditionUtil::GetProgress(ConditionType type) {
  const auto found = GetProgressFunctions().find(type);
  return found == GetProgressFunctions().end() ? 0 : found->second();
}

bool ConditionUtil::DoOperator(net::CndOperatorType op, std::int32_t left, std::int32_t right) {
  switch (op) {
    case net::CndOperatorType::Equal:
      return left == right;
    case net::CndOperatorType::LessEqual:
      return left <= right;
    default:
      return left >= right;
  }
}

bool UnlockCheck::ModelUnlock(net::ModuleType moduleType) {
  const auto* const mainGame = core::Context::FindService<MainGame>();
  // Comes before the config lookup, so a server unlock counts even if the module has no row or its
  // condition is unmet.
  if (mainGame && mainGame->MustUnlockModel.contains(static_cast<std::int32_t>(moduleType))) {
    return true;
  }
  const net::ModuleUnlockCfg* row = GetModuleUnlockCfg(moduleType);
  return row && CheckUnlock(row->UnlockCondition);
}

bool UnlockCheck::MayEnter(net::ModuleType moduleType) {
  if (ModelUnlock(moduleType)) return true;
  const net::ModuleUnlockCfg* const row = GetModuleUnlockCfg(moduleType);
  // Without a row there is no condition to describe, so a default one is passed.
  ShowUnlockCondition(row ? row->UnlockCondition : ConditionCfg());
  return false;
}

void UnlockCheck::ShowUnlockCondition(const ConditionCfg& opener) {
  // Condition types without a text of their own fall back to a general "opens later" message.
  const std::string condition = GetConditionLockMsg(opener);
  core::TipsDialog::ShowDialog(condition.empty() ? engine::Localise("label_opens_later")
                                                 : condition);
}

const net::ModuleUnlockCfg* UnlockCheck::GetModuleUnlockCfg(net::ModuleType moduleType) {
  // Before the config has loaded, modules look as if they had no row, and only server unlocks
  // count.
  if (!net::BootConfigManager::Module.GetValue()) return nullptr;
  const auto& rows = net::BootConfigManager::Module->ModuleUnlockCfg;
  const auto row =
      std::ranges::find_if(rows, [&](const auto& r) { return r.Module == moduleType; });
  // Points into the config's own table, so the caller does not own the row.
  return row == rows.end() ? nullptr : &*row;
}

bool UnlockCheck::CheckUnlock(const ConditionCfg& cfg) {
  // No condition means open, whereas a key that is missing from CndMap means locked.
  if (cfg.Key == ConditionType::None) return true;
  const auto condition = CndMap.find(cfg.Key);
  return condition != CndMap.end() && condition->second(cfg);
}

std::string UnlockCheck::GetConditionLockMsg(const ConditionCfg& cfg) {
  switch (cfg.Key) {
    case ConditionType::MaxTrophy:
      return engine::Localise("label_new_map_unlock", cfg.Val);
    case ConditionType::AccountLevel:
      return engine::Localise("label_level_unlock", cfg.Val);
    default:
      return {};
  }
}

std::string UnlockCheck::GetModuleLockMsg(net::ModuleType moduleType) {
  const net::ModuleUnlockCfg* row = GetModuleUnlockCfg(moduleType);
  return row ? GetConditionLockMsg(row->UnlockCondition) : std::string();
}

}  // namespace racer::progression
