#pragma once

#include <cstdint>
#include <string_view>

namespace racer::server {

class Player;

// The player has done something that tasks may ask for. Whoever sees it tells:
//   CountDeed(player, "capture");
// The player's game hears within a second how far his tasks are.
// assets/server/tasks.json lists the kinds; what it marks as "measured" is found out here.
void CountDeed(Player& player, std::string_view kind, std::int64_t count = 1);
// Something done to another player: it counts once a day for each of them.
void CountDeedTo(Player& player, std::string_view kind, const Player& other);

}  // namespace racer::server
