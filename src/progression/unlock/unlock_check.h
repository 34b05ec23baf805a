#pragma once

#include <string>

#include "net/config/player_records.h"

namespace racer::progression {

// Checks which parts of the game are unlocked, and what unlocks the locked parts. Results may
// change at any time, so screens check whenever they are shown.
//
//   entry->SetActive(UnlockCheck::ModelUnlock(net::ModuleType::BattlePass));
//   if (UnlockCheck::MayEnter(net::ModuleType::Boutique)) core::Open<BoutiqueDialog>(context);
struct UnlockCheck {
  // Whether a part of the game is unlocked for the player.
  static bool ModelUnlock(net::ModuleType moduleType);
  // For taps that lead to a part of the game. If it is locked, the player is told what unlocks it.
  static bool MayEnter(net::ModuleType moduleType);
  static void ShowUnlockCondition(const net::ConditionCfg& opener);
  // Returns null if only the server can unlock it.
  static const net::ModuleUnlockCfg* GetModuleUnlockCfg(net::ModuleType moduleType);
  static bool CheckUnlock(const net::ConditionCfg& cfg);

  // What the player has to do, in their language. Empty for conditions without a text.
  static std::string GetConditionLockMsg(const net::ConditionCfg& cfg);
  static std::string GetModuleLockMsg(net::ModuleType moduleType);
};

struct ConditionUtil {
  // The player's progress in a feature of a higher layer. The feature registers it in its .cpp:
  //   const bool isRegistered = ConditionUtil::RegisterProgress(ConditionType::MaxTrophy,
  //   &GetMaxTrophy);
  using Progress = std::int32_t (*)();
  static bool RegisterProgress(net::ConditionType type, Progress progress);
  static std::int32_t GetProgress(net::ConditionType type);  // 0 if not registered

  // Accepts any message that describes a condition.
  template <class Message>
  static net::ConditionCfg ToConditionCfg(const Message& cond) {
    return {static_cast<net::ConditionType>(cond.key()), cond.val(),
            static_cast<net::CndOperatorType>(cond.expr())};
  }
  // Any operator other than Equal and LessEqual means "greater or equal".
  static bool DoOperator(net::CndOperatorType op, std::int32_t left, std::int32_t right);
};

}  // namespace racer::progression
