#pragma once

namespace racer::server {

class BattleRoom;
class Player;
struct Outcome;

// Counts a race between two line-ups that the player began, for both sides.
void PayArenaRace(Player& player, const Outcome& outcome);
// Who leaves such a race has lost it.
void LoseArenaRace(Player& player, const BattleRoom& room);

}  // namespace racer::server
