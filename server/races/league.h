#pragma once

#include <cstdint>

namespace racer::server {

class Player;

// Returns the league stars for a place in a trophy race; 0 during the break at the end of a week.
int GetLeagueStars(int rank);
void AddLeagueStars(Player& player, std::int64_t stars);

}  // namespace racer::server
