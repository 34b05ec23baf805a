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

// The player among seven rivals, in the middle; those named first, others near his trophies.
void FillField(RoomPlan& plan, Entrant own, std::int64_t trophies, float power,
               const std::set<std::string>& rivals = {});

// The parts of the HUD and what earns stars; in activities the values are those of the medals.
std::string MakeRoomRule(net::CompetitionType type, const std::vector<int>& medals = {});

// Takes the costs of a race and what the player takes along, or nothing. Gives what was taken.
std::optional<Rewards> PayForRace(Player& player, const Rewards& selectItems, Rewards costs = {});

// After a trophy race: another of the tracks that the player's trophies have opened.
void OfferNextTrack(Player& player);

}  // namespace racer::server
