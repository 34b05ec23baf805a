#pragma once

#include "home/room/hub_scene_share_data.h"

namespace racer::home {

// Places objects in the living room.
struct FurniturePlacement {
  // Moves the object to the point, or as close as the room's walls allow.
  static void Put(const HubSceneShareData& shareData, engine::SceneObject& thing,
                  engine::Vector3 point);
  // Moves overlapping furniture to the nearest free place, because new furniture may appear where
  // the player has put something else. Starts with the pieces that the player has never moved. Does
  // not change the home's record.
  static void ResolveOverlaps(const HubSceneShareData& shareData);
};

}  // namespace racer::home
