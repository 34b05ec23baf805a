#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>

namespace racer::server {

class Player;

// What tasks can require. assets/server/tasks.json and stored data use these names.
enum class TaskAction {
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
  // The following values are derived from the player's state, not counted.
  trophy,
  level,
  own,
  friends,
  clan
};
BOOST_DESCRIBE_ENUM(TaskAction, race, top3, win, levelup, capture, idle, game, visit, like, whistle,
                    item, star, dress, arena, event, beat, daily, trophy, level, own, friends, clan)

// Counts something that tasks can require. Call it where it happens:
//   CountAction(player, TaskAction::capture);
// The player's game receives the progress of tasks within a second.
void CountAction(Player& player, TaskAction action, std::int64_t count = 1);
// Counts an action towards another player, such as a visit, only once a day for each player.
void CountActionTo(Player& player, TaskAction action, const Player& other);

}  // namespace racer::server
