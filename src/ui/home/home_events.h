#pragma once

#include <string>

// Events from features to the home.
namespace racer::ui {

// The player is looking at the living room again, so newly unlocked furniture can appear.
struct EventHubNewElement {};
// Another screen hides the living room.
struct EventLivingRoomHidden {};
// The player wants to visit another player's home.
struct EventVisitHome {
  std::string UserId;
};

}  // namespace racer::ui
