#pragma once

#include "home/room/hub_scene_share_data.h"

namespace racer::home {

// Who plays on which piece of furniture: one athlete at each of its places.
struct HubSceneInteractPlay {
  static bool IsPlaying(const HubSceneShareData& shareData, const HubElement& element);
  // Also when nobody can play on it at all.
  static bool IsReachMaxPlaying(const HubSceneShareData& shareData, HubElementType elementType);

  // When the room is set up: the home's record is taken over.
  static void InitInteractPlayData(HubSceneShareData& shareData);
  static void HandleApplyPlay(HubSceneShareData& shareData);

  // The carried athlete was let go at that point, or has just been taken up.
  static void HandleEnterPlay(HubSceneShareData& shareData, engine::Vector3 dragEndPos);
  static void HandleExitPlay(HubSceneShareData& shareData);
};

}  // namespace racer::home
