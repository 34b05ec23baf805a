#pragma once

#include <optional>
#include <vector>

#include "net/config/boot_bundles.h"
#include "proto/sync.pb.h"
#include "server/player_state.h"

// The arena, where lineups of athletes race against the defenses of other players.
namespace racer::server {

// Returns the arena table that the game also uses. The server's own rules are in arena_rules.h.
const net::ArenaCfgBundle& GetArenaTable();

// An arena season, which is the same for all players. Races can start until registerEnd.
struct ArenaSeason {
  std::int64_t id = 0, start = 0, registerEnd = 0, end = 0;
  static ArenaSeason GetCurrent();
};

// Ended seasons whose rewards were not claimed yet.
struct SettledSeasons {
  struct Item {
    std::int32_t itemId = 0;
    std::int64_t itemCnt = 0;
    BOOST_DESCRIBE_CLASS(Item, (), (itemId, itemCnt), (), ())
  };
  // The score before and after the end of the latest season, when the player loses a part of it.
  std::int64_t oldScore = 0, newScore = 0;
  std::vector<Item> rewards;
  BOOST_DESCRIBE_CLASS(SettledSeasons, (), (oldScore, newScore, rewards), (), ())
};

// What is stored about a player in the arena. The score and the tickets are stored as balances of
// items, not here.
struct ArenaState {
  std::int64_t season = 0;
  int streak = 0;
  std::int64_t ticketsFrom = 0;  // when the wait for the next ticket began
  bool hasRaced = false;         // whether the player has raced in this season
  std::optional<SettledSeasons> settled;
  std::vector<int> attack, defence;  // ids of athletes
  std::int64_t nextAttack = 0;
  int map = 0;  // the map on which the defense races; 0 for the first map
  std::int64_t refreshDay = 0;
  int refreshes = 0;  // how often the player can still request other rivals on refreshDay
  std::vector<std::string> rivals;  // ids of the players who are offered as rivals
  BOOST_DESCRIBE_CLASS(ArenaState, (),
                       (season, streak, ticketsFrom, hasRaced, settled, attack, defence, nextAttack,
                        map, refreshDay, refreshes, rivals),
                       (), ())

  static ArenaState& Of(Player& player) { return GetState<ArenaState>(player, "arena"); }
};
// Settles an ended season and adds the tickets that are due, then returns the state.
ArenaState& GetArena(Player& player);
void PushArena(Player& player);
// Called whenever the number of tickets changes.
void PushArenaTickets(Player& player);

// Whether the ids belong to different athletes of the player, and their number is right for a
// lineup.
bool IsLineUp(Player& player, std::vector<int> athleteIds);
// Returns the athletes that race for the player when others attack; empty if none are chosen.
std::vector<server_api_params::AthleteInfo> GetArenaDefence(Player& player);
int GetPower(const std::vector<server_api_params::AthleteInfo>& athletes);
// Returns the map on which the player's defense races. MoveArenaMap chooses another map after each
// race against the defense.
int GetArenaMap(Player& player);
void MoveArenaMap(Player& player);

}  // namespace racer::server
