#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "net/config/race_records.h"
#include "server/items.h"

namespace racer::server {

struct Entrant;
struct RoomPlan;

// Adds the player and seven rivals, with the player in the middle. Those in `rivals` come first,
// then those closest in trophies.
void FillField(RoomPlan& plan, Entrant own, std::int64_t trophies, float power,
               const std::set<std::string>& rivals = {});

// Returns the rule of a room as JSON: the views of the HUD and the conditions for stars. In
// activities, the values are those of the medals.
std::string MakeRoomRule(net::CompetitionType type, const std::vector<int>& medals = {});

// Deducts the costs of a race, including the items that the player brings, and returns them.
// Returns nothing, and deducts nothing, if that is not possible.
std::optional<Rewards> PayForRace(Player& player, const Rewards& selectItems, Rewards costs = {});

// Offers another unlocked track, after a trophy race.
void OfferNextTrack(Player& player);

}  // namespace racer::server
