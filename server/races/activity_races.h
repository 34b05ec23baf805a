#pragma once

namespace racer::server {

class BattleRoom;
class Player;
struct Outcome;

// Settles a time trial or a round of a relay: score, medals and rewards.
void PayActivityRace(Player& player, const Outcome& outcome);
// Settles a round of a relay that the player has quit. It counts as the last place.
void LeaveRelay(Player& player, const BattleRoom& room);

}  // namespace racer::server
