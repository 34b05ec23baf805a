#pragma once

namespace racer::server {

class BattleRoom;
class Player;
struct Outcome;

// Counts a time trial or a round of a relay for the activity: score, medals and what they pay.
void PayActivityRace(Player& player, const Outcome& outcome);
// Who leaves a round of a relay has come in last.
void LeaveRelay(Player& player, const BattleRoom& room);

}  // namespace racer::server
