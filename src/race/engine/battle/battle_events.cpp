// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/battle/battle_events.h"

namespace racer::race {

// Takes in received events and offers the player's operations as calls. Each body is empty, so a
// call returns at once with nothing parsed, sent or changed.
void BattleEventsReceiver::OnReceiveEvent(const std::string& eventName, const std::string& bytes) {}
void BattleEventsSender::InputOperate() {}
void BattleEventsSender::PressHold(bool press) {}
void BattleEventsSender::ItemRelease(int itemId) {}
void BattleEventsSender::CheckRTT(int lastRTT) {}
void BattleEventsSender::QuitGame() {}
void BattleEventsSender::ManualMove(int direction, int operateId) {}
void BattleEventsSender::SkipToFinish() {}

}  // namespace racer::race
