#pragma once

#include "home/room/hub_scene_share_data.h"

namespace racer::home {

// What furniture and athletes do when the player taps them.
struct HubSceneInteractCustom {
  // Handles a tap on the current object.
  static void HandleCustomInteract(HubSceneShareData& shareData);
  // Switches the lamp to the state in the home's record.
  static void HandleApplyState(HubSceneShareData& shareData);
};

}  // namespace racer::home
