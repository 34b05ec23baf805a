#pragma once

#include <string>

// What features tell the home.
namespace racer::ui {

// The player looks at his room again: furniture that was unlocked meanwhile may appear.
struct EventHubNewElement {};
// Another screen hides his room.
struct EventHubLeft {};
// He wants to see the home of another player.
struct EventVisitHome {
  std::string UserId;
};

}  // namespace racer::ui
