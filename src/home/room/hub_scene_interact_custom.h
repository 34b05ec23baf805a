#pragma once

#include "home/room/hub_scene_share_data.h"

namespace racer::home {

// What furniture and athletes do when the player uses them.
struct HubSceneInteractCustom {
  // For what is under the finger.
  static void HandleCustomInteract(HubSceneShareData& shareData);
  // The lamp as the home's record has it.
  static void HandleApplyState(HubSceneShareData& shareData);
};

}  // namespace racer::home
