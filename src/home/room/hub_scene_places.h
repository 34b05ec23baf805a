#pragma once

#include "home/room/hub_scene_share_data.h"

namespace racer::home {

// Where things can stand in the living room.
struct HubScenePlaces {
  // At the point, or as near as the room's walls allow.
  static void Put(const HubSceneShareData& shareData, engine::SceneObject& thing,
                  engine::Vector3 point);
  // New furniture may come where something else stands by now. What can be moved takes the nearest
  // free place then; first what the player has never touched. The home's record stays his.
  static void MakeRoom(const HubSceneShareData& shareData);
};

}  // namespace racer::home
