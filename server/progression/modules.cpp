/*
 * Works out what a player has reached from balances, pushes and tables, and keeps no state of its
 * own. IsModuleOpen looks up a module's condition and hands it to IsConditionMet, which also
 * decides whether the timed activities are open.
 */
#include "server/progression/modules.h"

#include <algorithm>

#include "net/config/boot_bundles.h"
#include "net/config/range.h"
#include "progression/unlock/unlock_check.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/table.h"

namespace racer::server {

using net::ConditionType;
using progression::ConditionUtil;

namespace {

bool IsGuideFinished(Player& player, int guide) {
  const auto* const step = FindEntry(GetPush(player, Events::GuideSync).guidestate(), guide);
  // A guide without an entry is unfinished, and any step above 0 counts as finished.
  return step && step->value() > 0;
}

}  // namespace

int GetPlayerLevel(Player& player) {
  const std::int64_t exp = GetBalance(player, ResType::PlayerExp);
  int level = 0;
  for (const auto& row : GetTable<net::PlayerLevelCfgBundle>("abPlayerLevelCfg").PlayerLevel) {
    // The last matching row wins, so rows must be sorted by Start. With starts 0, 100 and 300, 150
    // points give the second row's level.
    if (exp >= row.Start) level = row.Level;
  }
  return level;
}

bool IsConditionMet(Player& player, const net::ConditionCfg& condition) {
  switch (condition.Key) {
    case ConditionType::None:
      return true;
    case ConditionType::AccountLevel:
      return ConditionUtil::DoOperator(condition.Expr, GetPlayerLevel(player), condition.Val);
    case ConditionType::MaxTrophy:
      return ConditionUtil::DoOperator(
          condition.Expr, GetPush(player, Events::PvPInfoSync).seasonmaxtrophy(), condition.Val);
    case ConditionType::ClawExp:
      return ConditionUtil::DoOperator(
          condition.Expr, static_cast<int>(GetBalance(player, ResType::ClawExp)), condition.Val);
    case ConditionType::GuideFinish:
      // Equal asks for a finished guide, and any other operator for an unfinished one.
      return IsGuideFinished(player, condition.Val) ==
             (condition.Expr == net::CndOperatorType::Equal);
    // Only Val matters here: 1 asks for the guide to be finished, any other value for the
    // opposite.
    case ConditionType::Novice:
      return IsGuideFinished(player, static_cast<int>(net::GuidePipelineType::FirstTimeGaming)) ==
             (condition.Val == 1);
    default:
      // Conditions of other kinds count as unmet, so whatever depends on them stays locked.
      return false;
  }
}

bool IsModuleOpen(Player& player, net::ModuleType module) {
  const auto& rows = GetTable<net::ModuleCfgBundle>("abModuleCfg_min1540").ModuleUnlockCfg;
  const auto row = std::ranges::find_if(rows, [&](const auto& r) { return r.Module == module; });
  // A module without a row in the table is closed.
  return row != rows.end() && IsConditionMet(player, row->UnlockCondition);
}

}  // namespace racer::server
