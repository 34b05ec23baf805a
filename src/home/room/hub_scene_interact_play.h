#pragma once

#include "home/room/hub_scene_share_data.h"

namespace racer::home {

// Assigns athletes to the furniture that they play on, one at each of its places.
struct HubSceneInteractPlay {
  static bool IsPlaying(const HubSceneShareData& shareData, const HubElement& element);
  // Also true for furniture that athletes cannot play on.
  static bool IsReachMaxPlaying(const HubSceneShareData& shareData, HubElementType elementType);

  // Called when the room is set up, to restore who plays from the home's record.
  static void InitInteractPlayData(HubSceneShareData& shareData);
  static void HandleApplyPlay(HubSceneShareData& shareData);
  // Called before another home is shown. Frees all furniture.
  static void HandleReset(HubSceneShareData& shareData);

  // Called when the player drops an athlete at that point, and when the player picks one up.
  static void HandleEnterPlay(HubSceneShareData& shareData, engine::Vector3 dragEndPos);
  static void HandleExitPlay(HubSceneShareData& shareData);
};

}  // namespace racer::home
