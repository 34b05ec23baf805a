#pragma once

#include "server/player_state.h"

namespace racer::server {

// What is stored about a player's trophy races.
struct RaceState {
  int pace = 0;  // the best one, in hundredths of a meter per second
  int streak = 0, count = 0;
  bool firstRace = false;  // its reward was paid
  BOOST_DESCRIBE_CLASS(RaceState, (), (pace, streak, count, firstRace), (), ())

  static RaceState& Of(Player& player) { return GetState<RaceState>(player, "races"); }
};

}  // namespace racer::server
