#pragma once

#include <cstdint>

namespace racer::server {

class Player;

// The stars of a trophy race count for the league that is running; there are none while it rests.
int GetLeagueStars(int rank);
void AddLeagueStars(Player& player, std::int64_t stars);

}  // namespace racer::server
