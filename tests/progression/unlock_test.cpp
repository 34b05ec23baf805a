/*
 * Checks that UnlockCheck weighs the player's progress against conditions and modules, and that a
 * lock with no known explanation gives an empty text.
 */
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "modes/pvp/pvp_manager.h"
#include "progression/unlock/unlock_check.h"
#include "support/player_test.h"

namespace racer::progression {
namespace {

using net::CndOperatorType;
using net::ConditionType;
using net::ModuleType;

class UnlockTest : public test::PlayerTest {};

TEST_F(UnlockTest, ConditionsCompareThePlayersProgress) {
  // The trophy rows below depend on this value, because the check reads it from the shared service
  // and not from an argument.
  core::Context::Services<modes::PvPManager>().MaxTrophy = 120;
  const struct {
    ConditionType key;
    std::int32_t value;
    CndOperatorType how;
    bool isOpen;
  } cases[] = {
      {ConditionType::None, 99, CndOperatorType::Equal, true},
      {ConditionType::MaxTrophy, 120, CndOperatorType::GreaterEqual, true},
      {ConditionType::MaxTrophy, 121, CndOperatorType::GreaterEqual, false},
      {ConditionType::MaxTrophy, 100, CndOperatorType::LessEqual, false},
      {ConditionType::MaxTrophy, 100, CndOperatorType::Equal, false},
      {ConditionType::MaxTrophy, 100, static_cast<CndOperatorType>(77), true},
      {ConditionType::AccountLevel, 2, CndOperatorType::GreaterEqual, false},
      {static_cast<ConditionType>(4711), 0, CndOperatorType::GreaterEqual, false},
  };
  // The player's value stands on the left: with 120 trophies, GreaterEqual 121 asks 120 >= 121 and
  // stays locked. An unknown operator opens, but an unknown condition locks.
  for (const auto& one : cases) {
    EXPECT_EQ(UnlockCheck::CheckUnlock({one.key, one.value, one.how}), one.isOpen)
        << static_cast<int>(one.key) << " " << one.value << " " << static_cast<int>(one.how);
  }
}

TEST_F(UnlockTest, LockedModuleExplainsItsCondition) {
  engine::Localisation::Instance().SetLanguage("en");
  EXPECT_FALSE(UnlockCheck::ModelUnlock(ModuleType::BattlePass));
  // Asks only for some digit, so rewording the text does not break the test.
  EXPECT_THAT(UnlockCheck::GetModuleLockMsg(ModuleType::BattlePass),
              testing::ContainsRegex("[0-9]"));
  EXPECT_EQ(UnlockCheck::GetConditionLockMsg({ConditionType::ClawExp, 3}), "");
  // An unknown module is locked and still has no message, so an empty text does not mean that a
  // module is open.
  EXPECT_EQ(UnlockCheck::GetModuleLockMsg(static_cast<ModuleType>(4711)), "");
  EXPECT_FALSE(UnlockCheck::ModelUnlock(static_cast<ModuleType>(4711)));
}

}  // namespace
}  // namespace racer::progression
