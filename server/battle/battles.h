#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "server/battle/battle_room.h"
#include "server/event_name.h"

namespace racer::server {

class Player;
struct World;

// All races of a server, from matchmaking to the result.
class Battles {
 public:
  explicit Battles(World& world);
  ~Battles();

  // The URL path for connections to a room.
  static constexpr std::string_view Path = "/battle";

  // Starts matchmaking. After a while, the player receives the address of the race.
  void Match(Player& player, RoomPlan plan);
  // Cancels matchmaking, or a race that was found but that the player has not joined. Refunds what
  // the player has paid.
  void CancelMatch(Player& player);
  // Cancels matchmaking and quits the player's race, because a player can only be in one race.
  // Simulates time trials and relays to the end instead of quitting them, because the player may
  // only have lost the connection, and cannot rejoin these races.
  void LeaveAll(Player& player);
  // Called when a player's game has restarted. Cancels matchmaking, and ends a race that the game
  // cannot rejoin.
  void OnGameRestarted(Player& player);
  // Called when a player connects. Sends the address of the race that the player can join or
  // rejoin, even after a restart of the server. If matchmaking is still running, ends it and starts
  // the race at once. A game that receives no race therefore knows that its request was lost.
  void Restore(Player& player);
  // Returns the player's race with this id, or null if there is none. After a restart of the
  // server, restores the race if possible.
  std::shared_ptr<BattleRoom> Find(Player& player, const std::string& roomId);
  // Advances all races by one frame.
  void Advance();

  // Settings for developers and tests.
  int speed = 1;             // factor of the normal speed
  bool hasOwnClock = true;   // false: only StepRaces advances the races
  bool isHolding = false;    // no frames are sent, but the races continue
  int roomIdsPerPlayer = 0;  // reuses this many ids; 0: each race has a new id

 private:
  struct Search {
    RoomPlan plan;
    int framesLeft;
  };
  using Rooms = std::map<std::string, std::shared_ptr<BattleRoom>>;
  Rooms::iterator FindRoom(const Player& player);
  // Ends the race and pays the result. Returns the next room.
  Rooms::iterator End(Rooms::iterator entry);
  void Advance(Search& search);
  using RoomPush = SocketEvent<No, server_api_params::MatchResultResp>;
  void PushRoom(Player& player, const RoomPlan& plan, const RoomPush& event) const;

  World& world;
  std::vector<Search> searches;
  Rooms rooms;
};

}  // namespace racer::server
