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

// All races of a server, from the search for rivals to the result.
class Battles {
 public:
  explicit Battles(World& world);
  ~Battles();

  // Where players connect to their room.
  static constexpr std::string_view Path = "/battle";

  // Looks for rivals for a while, then tells the player where the race is.
  void Match(Player& player, RoomPlan plan);
  // Ends the search, also when a race has been found that the player has never reached. What he has
  // paid is his again.
  void CancelMatch(Player& player);
  // Nobody is in two races: whatever the player has begun ends here, as when he leaves it. Races of
  // events are run to their end, since a lost connection leads back into none.
  void LeaveAll(Player& player);
  // The player's game has started anew: it waits for no race, and goes on with few.
  void BeginAnew(Player& player);
  // Tells a player who comes back of the race that he left, also after a restart of the server, or
  // that was found while he was away. One that is still looked for begins, so that a game which is
  // told of none knows that its request was never heard.
  void Restore(Player& player);
  // Null when there is no such race of that player. After a restart of the server it goes on,
  // unless it cannot be made again.
  std::shared_ptr<BattleRoom> Find(Player& player, const std::string& roomId);
  // Once for each frame of the races.
  void Advance();

  // How they run, which only developers and tests change.
  int speed = 1;            // so many times as fast
  bool hasOwnClock = true;  // else they go on when told
  bool isHolding = false;   // clients get no frames, though the races go on
  int names = 0;            // of a player's rooms, which serve again; 0: each has a new one

 private:
  struct Search {
    RoomPlan plan;
    int framesLeft;
  };
  using Rooms = std::map<std::string, std::shared_ptr<BattleRoom>>;
  Rooms::iterator FindRoom(const Player& player);
  // The race is over for its player. Gives the next room.
  Rooms::iterator End(Rooms::iterator entry);
  void Advance(Search& search);
  using RoomPush = SocketEvent<No, server_api_params::MatchResultResp>;
  void TellRoom(Player& player, const RoomPlan& plan, const RoomPush& event) const;

  World& world;
  std::vector<Search> searches;
  Rooms rooms;
};

}  // namespace racer::server
