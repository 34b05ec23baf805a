#pragma once

namespace racer::server {

class BattleRoom;
class Player;
struct Outcome;

// Updates the scores and reports of both players after an arena race that `player` has started, and
// pays and pushes the result to `player`.
void PayArenaRace(Player& player, const Outcome& outcome);
// Called when the player has quit an arena race. It counts as lost.
void LoseArenaRace(Player& player, const BattleRoom& room);

}  // namespace racer::server
