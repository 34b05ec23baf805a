#pragma once

namespace racer::server {
class Player;
}

namespace racer::app {

// Gives a new player the state after some weeks of play, so that dialogs have content to show:
// athletes, a home, currencies, and finished guides.
void MakeSamplePlayer(server::Player& player);

// Accepts the game's terms on this device, so that no dialog asks for consent when the game starts.
void AcceptTerms();

}  // namespace racer::app
