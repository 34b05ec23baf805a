#pragma once

namespace racer::server {

class BattleRoom;
class Player;

// Counts a race that has ended: trophies, points and stars, rewards, records, what was used up.
// Tells the player the result in the way of the race's mode. Who quit only pays what he used.
void PayResult(Player& player, const BattleRoom& room);

}  // namespace racer::server
