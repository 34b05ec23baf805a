#pragma once

#include "server/player_state.h"

namespace racer::server {

// What trophy races leave of themselves with a player.
struct RaceState {
  int pace = 0;  // his best, in hundredths of a metre a second
  int streak = 0, count = 0;
  bool firstRace = false;  // it has paid
  BOOST_DESCRIBE_CLASS(RaceState, (), (pace, streak, count, firstRace), (), ())

  static RaceState& Of(Player& player) { return GetState<RaceState>(player, "races"); }
};

}  // namespace racer::server
