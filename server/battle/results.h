#pragma once

namespace racer::server {

class BattleRoom;
class Player;

// Settles a race that has ended: rewards, trophies, stars, records and used items. Then pushes the
// result. If the player has quit, there is no result, and only the loss and the used items count.
void PayResult(Player& player, const BattleRoom& room);

}  // namespace racer::server
