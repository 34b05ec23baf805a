#pragma once

#include <string>

namespace racer::race {

// Routes what the battle server pushes, except the room's description and the end, to the room
// store.
struct BattleEventsReceiver {
  static void OnReceiveEvent(const std::string& eventName, const std::string& bytes);
};

// The line to the room stands, maybe again: what the player holds may have been lost with it.
struct EventRoomConnected {};

// The player's inputs. They are for the athlete that the player follows, unless another one is
// named; without a race nothing is sent.
struct BattleEventsSender {
  static void InputOperate();
  static void PressHold(bool press);
  static void PressHold(bool press, int unitId);
  static void ItemRelease(int itemId);
  static void CheckRTT(int lastRTT);
  static void QuitGame();
  static void ManualMove(int direction, int operateId);
  static void SkipToFinish();
};

}  // namespace racer::race
