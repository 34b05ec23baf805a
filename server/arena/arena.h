#pragma once

#include <optional>
#include <vector>

#include "net/config/boot_bundles.h"
#include "proto/sync.pb.h"
#include "server/player_state.h"

// The arena, in which line-ups of athletes race against those that other players have left behind.
namespace racer::server {

// The table that the game has, too. The server's own rules: arena_rules.h.
const net::ArenaCfgBundle& GetArenaTable();

// The season that all players share. Races begin until registerEnd.
struct ArenaSeason {
  std::int64_t id = 0, start = 0, registerEnd = 0, end = 0;
  static ArenaSeason GetCurrent();
};

// Seasons whose rewards wait to be claimed.
struct SettledSeasons {
  struct Item {
    std::int32_t itemId = 0;
    std::int64_t itemCnt = 0;
    BOOST_DESCRIBE_CLASS(Item, (), (itemId, itemCnt), (), ())
  };
  std::int64_t oldScore = 0, newScore = 0;  // of the last one
  std::vector<Item> rewards;
  BOOST_DESCRIBE_CLASS(SettledSeasons, (), (oldScore, newScore, rewards), (), ())
};

// What is kept of a player there. Score and tickets are balances.
struct ArenaState {
  std::int64_t season = 0;
  int streak = 0;
  std::int64_t ticketsFrom = 0;  // since when the next one is on its way
  bool hasRaced = false;         // in this season
  std::optional<SettledSeasons> settled;
  std::vector<int> attack, defence;  // athletes
  std::int64_t nextAttack = 0;
  int map = 0;  // where the defence runs
  std::int64_t refreshDay = 0;
  int refreshes = 0;                // that are left on that day
  std::vector<std::string> rivals;  // on offer
  BOOST_DESCRIBE_CLASS(ArenaState, (),
                       (season, streak, ticketsFrom, hasRaced, settled, attack, defence, nextAttack,
                        map, refreshDay, refreshes, rivals),
                       (), ())

  static ArenaState& Of(Player& player) { return GetState<ArenaState>(player, "arena"); }
};
// Brought up to this moment: an ended season is settled, and the tickets that have come back are
// the player's.
ArenaState& GetArena(Player& player);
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
