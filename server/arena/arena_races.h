#pragma once

namespace racer::server {

class BattleRoom;
class Player;
struct Outcome;

// Settles a race of two lineups that the player has started, for both sides.
void PayArenaRace(Player& player, const Outcome& outcome);
// Settles such a race as lost, because the player has quit.
void LoseArenaRace(Player& player, const BattleRoom& room);

}  // namespace racer::server
