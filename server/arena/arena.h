#pragma once

#include <boost/json/object.hpp>
#include <vector>

#include "net/config/boot_bundles.h"
#include "proto/sync.pb.h"
#include "server/player.h"

// The arena, in which line-ups of athletes race against those that other players have left behind.
namespace racer::server {

// The table that the game has, too, and the server's own rules.
const net::ArenaCfgBundle& GetArenaTable();
const boost::json::object& GetArenaRules();

// The season that all players share. Races begin until registerEnd.
struct ArenaSeason {
  std::int64_t id = 0, start = 0, registerEnd = 0, end = 0;
  static ArenaSeason GetCurrent();
};

// What is kept of the player there, brought up to this moment: an ended season is settled, and the
// tickets that have come back are his. Score and tickets are balances.
boost::json::object& GetArena(Player& player);
void PushArena(Player& player);
// Called whenever the number of tickets changes.
void PushArenaTickets(Player& player);

// As many different athletes of the player as a line-up has places.
bool IsLineUp(Player& player, std::vector<int> athleteIds);
// The athletes who run for the player while he is away; empty when he has chosen none.
std::vector<server_api_params::AthleteInfo> GetArenaDefence(Player& player);
int GetPower(const std::vector<server_api_params::AthleteInfo>& athletes);
// Where they run. Each race against them moves it.
int GetArenaMap(Player& player);
void MoveArenaMap(Player& player);

}  // namespace racer::server
