#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>

namespace racer::server {

class Player;

// What tasks can require. assets/server/tasks.json and stored data use these names.
enum class Deed {
  race,
  top3,
  win,
  levelup,
  capture,
  idle,
  game,
  visit,
  like,
  whistle,
  item,
  star,
  dress,
  arena,
  event,
  beat,
  daily,
  // Derived from the player's state.
  trophy,
  level,
  own,
  friends,
  clan
};
BOOST_DESCRIBE_ENUM(Deed, race, top3, win, levelup, capture, idle, game, visit, like, whistle, item,
                    star, dress, arena, event, beat, daily, trophy, level, own, friends, clan)

// Counts something that tasks can require. Call it where it happens:
//   CountDeed(player, Deed::capture);
// The player's game receives the progress of tasks within a second.
void CountDeed(Player& player, Deed deed, std::int64_t count = 1);
// Counts something done to another player, only once a day for each of them.
void CountDeedTo(Player& player, Deed deed, const Player& other);

}  // namespace racer::server
