#pragma once

#include <set>
#include <vector>

#include "net/config/race_records.h"
#include "server/battle/runner.h"

namespace racer::server {

class Player;

// The player's athlete as it enters a race; the first one when there is none of that id.
Entrant MakePlayerEntrant(Player& player, int athleteId);
// Of the sixty rivals those next in trophies, one athlete each, brought to powers around the given
// one (in the points that players see). Those in `wanted` come first; of the others none looks like
// another one or like the player's own.
std::vector<Entrant> ChooseRivals(int count, std::int64_t trophies, float power,
                                  engine::Random& random, const std::set<std::string>& wanted = {},
                                  const Entrant* own = nullptr);
// What an athlete should have for a race on offer to a player with that many trophies.
float GetRecommendedPower(std::int64_t trophies);

}  // namespace racer::server
