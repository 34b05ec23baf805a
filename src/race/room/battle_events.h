#pragma once

#include <string>

namespace racer::race {

// Passes pushes to the BattleRoomManager. The GamePipeline handles the room's description and the
// end of the race.
struct BattleEventsReceiver {
  static void OnReceiveEvent(const std::string& eventName, const std::string& bytes);
};

// Published whenever the game has connected to the room. The whistle then sends again whether it is
// held.
struct EventRoomConnected {};

// Sends the player's inputs. They apply to the tracked athlete, unless `unitId` names another
// athlete. Sends nothing if there is no race.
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
