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

// Adds the player and seven rivals, with the player in the middle. Rivals whose ids are in `rivals`
// are chosen first, then the rivals who are closest in trophies.
void FillField(RoomPlan& plan, Entrant own, std::int64_t trophies, float power,
               const std::set<std::string>& rivals = {});

// Returns the rule of a room as JSON: the views of the HUD and the conditions for stars. In
// activities, `medals` has the values for these conditions.
std::string MakeRoomRule(net::CompetitionType type, const std::vector<int>& medals = {});

// Deducts the costs of a race, including the items that the player brings, and returns everything
// that was deducted. If the player cannot pay, or cannot bring the items, deducts and returns
// nothing.
std::optional<Rewards> PayForRace(Player& player, const Rewards& selectItems, Rewards costs = {});

// Called after a trophy race. Offers the next one, on another unlocked track. Its rivals depend on
// whether the player has won.
void OfferNextRace(Player& player, const RoomPlan& last, bool hasWon);

}  // namespace racer::server
