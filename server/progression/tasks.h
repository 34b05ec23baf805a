#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>

namespace racer::server {

class Player;

// What tasks may ask for, as assets/server/tasks.json and the players' files name it.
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
  // These follow from what the player has.
  trophy,
  level,
  own,
  friends,
  clan
};
BOOST_DESCRIBE_ENUM(Deed, race, top3, win, levelup, capture, idle, game, visit, like, whistle, item,
                    star, dress, arena, event, beat, daily, trophy, level, own, friends, clan)

// The player has done something that tasks may ask for. Whoever sees it tells:
//   CountDeed(player, Deed::capture);
// The player's game hears within a second how far his tasks are.
void CountDeed(Player& player, Deed deed, std::int64_t count = 1);
// Something done to another player: it counts once a day for each of them.
void CountDeedTo(Player& player, Deed deed, const Player& other);

}  // namespace racer::server
