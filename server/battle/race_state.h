#pragma once

#include "server/player_state.h"

namespace racer::server {

// What is stored about a player's trophy races.
struct RaceState {
  int pace = 0;  // the player's best, in hundredths of a meter per second
  int streak = 0, count = 0;
  bool firstRace = false;  // the reward for the first race was paid
  BOOST_DESCRIBE_CLASS(RaceState, (), (pace, streak, count, firstRace), (), ())

  static RaceState& Of(Player& player) { return GetState<RaceState>(player, "races"); }
};

}  // namespace racer::server
