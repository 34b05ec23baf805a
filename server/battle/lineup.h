#pragma once

#include <set>
#include <vector>

#include "net/config/race_records.h"
#include "server/battle/runner.h"

namespace racer::server {

class Player;

// Returns the player's athlete as an entrant, or the first athlete if there is none with this id.
Entrant MakePlayerEntrant(Player& player, int athleteId);
// Chooses the rivals who are closest in trophies, with one athlete each, and sets the athletes'
// power to about `power` (in the points that players see). Rivals whose ids are in `wanted` come
// first. The athletes of the other rivals differ in species from each other and from the player's
// athlete `own`.
std::vector<Entrant> ChooseRivals(int count, std::int64_t trophies, float power,
                                  engine::Random& random, const std::set<std::string>& wanted = {},
                                  const Entrant* own = nullptr);
// Returns the recommended power of an athlete in the races of a player with this many trophies.
float GetRecommendedPower(std::int64_t trophies);

}  // namespace racer::server
