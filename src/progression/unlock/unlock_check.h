#pragma once

#include <string>

#include "net/config/player_records.h"

namespace racer::progression {

// What is open to the player, and what opens the rest. Nothing is remembered: screens ask each time
// they show themselves.
//
//   entry->SetActive(UnlockCheck::ModelUnlock(net::ModuleType::BattlePass));
//   if (UnlockCheck::MayEnter(net::ModuleType::Boutique)) core::Open<BoutiqueDialog>(context);
struct UnlockCheck {
  // Whether the player has come far enough for a part of the game.
  static bool ModelUnlock(net::ModuleType moduleType);
  // The same for a tap that leads there: the player is told what opens it.
  static bool MayEnter(net::ModuleType moduleType);
  static void TellLocked(const net::ConditionCfg& opener);
  // Null when nothing can open it but the server.
  static const net::ModuleUnlockCfg* GetModuleUnlockCfg(net::ModuleType moduleType);
  static bool CheckUnlock(const net::ConditionCfg& cfg);

  // What the player has to do, in his language; empty for conditions without a sentence.
  static std::string GetConditionLockMsg(const net::ConditionCfg& cfg);
  static std::string GetModuleLockMsg(net::ModuleType moduleType);
};

struct ConditionUtil {
  // How far the player has come in something that stands above. Its owner says so in its .cpp:
  //   const bool isTold = ConditionUtil::Tell(ConditionType::MaxTrophy, &GetMaxTrophy);
  using Progress = std::int32_t (*)();
  static bool Tell(net::ConditionType type, Progress progress);
  static std::int32_t GetProgress(net::ConditionType type);  // 0 when nobody knows

  // Of any message that tells a condition.
  template <class Message>
  static net::ConditionCfg ToConditionCfg(const Message& cond) {
    return {static_cast<net::ConditionType>(cond.key()), cond.val(),
            static_cast<net::CndOperatorType>(cond.expr())};
  }
  // All operators but Equal and LessEqual ask for at least the value on the right.
  static bool DoOperator(net::CndOperatorType op, std::int32_t left, std::int32_t right);
};

}  // namespace racer::progression
