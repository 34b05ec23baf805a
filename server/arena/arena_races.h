#pragma once

namespace racer::server {

class BattleRoom;
class Player;
struct Outcome;

// Settles an arena race that `player` has started: updates the scores and reports of both players,
// and gives `player` the rewards and the result.
void PayArenaRace(Player& player, const Outcome& outcome);
// Called when the player has quit an arena race. It counts as lost.
void LoseArenaRace(Player& player, const BattleRoom& room);

}  // namespace racer::server
