#include "progression/unlock/unlock_check.h"

#include "core/services/context.h"
#include "economy/player/player_level_handler.h"
#include "economy/resources/currency_manager.h"
#include "modes/pvp/pvp_manager.h"
#include "net/config/boot_config_manager.h"
#include "progression/guide/guide_manager.h"
#include "progression/unlock/main_game.h"

namespace racer::progression {
namespace {

using net::ConditionType;

bool DoOperator(net::CndOperatorType op, std::int32_t left, std::int32_t right) {
  switch (op) {
    case net::CndOperatorType::Equal:
      return left == right;
    case net::CndOperatorType::LessEqual:
      return left <= right;
    default:
      return left >= right;
  }
}

std::int32_t GetMaxTrophy() {
  auto* const pvp = core::Context::FindService<modes::PvPManager>();
  return pvp ? pvp->MaxTrophy : 0;
}

// Where nobody is led, all guides count as finished.
bool IsGuideFinished(net::GuidePipelineType type) {
  auto* const guides = core::Context::FindService<GuideManager>();
  return !guides || guides->IsFinished(type);
}

bool CheckUnlock(const net::ConditionCfg& cfg) {
  switch (cfg.Key) {
    case ConditionType::None:
      return true;
    case ConditionType::AccountLevel:
      return DoOperator(cfg.Expr, economy::PlayerLevelHandler::GetPlayerLevel(), cfg.Val);
    case ConditionType::MaxTrophy:
      return DoOperator(cfg.Expr, GetMaxTrophy(), cfg.Val);
    case ConditionType::ClawExp:
      return DoOperator(cfg.Expr, economy::ResHandler::GetResCnt(core::ResType::ClawExp), cfg.Val);
    case ConditionType::GuideFinish: {
      const bool isFinished = IsGuideFinished(static_cast<net::GuidePipelineType>(cfg.Val));
      return isFinished == (cfg.Expr == net::CndOperatorType::Equal);
    }
    case ConditionType::Novice:
      return IsGuideFinished(net::GuidePipelineType::FirstTimeGaming);
    default:
      return false;
  }
}

}  // namespace

bool UnlockCheck::ModelUnlock(net::ModuleType moduleType) {
  auto* const mainGame = core::Context::FindService<progression::MainGame>();
  if (mainGame && mainGame->MustUnlockModel.contains(static_cast<std::int32_t>(moduleType))) {
    return true;
  }
  if (!net::BootConfigManager::Module.GetValue()) return false;
  const auto& rows = net::BootConfigManager::Module->ModuleUnlockCfg;
  const auto row =
      std::find_if(rows.begin(), rows.end(), [&](const auto& r) { return r.Module == moduleType; });
  return row != rows.end() && CheckUnlock(row->UnlockCondition);
}

}  // namespace racer::progression
