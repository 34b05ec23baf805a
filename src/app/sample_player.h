#pragma once

namespace racer::server {
class Player;
}

namespace racer::app {

// Turns a new player into one who has played for some weeks, with athletes, a home, currencies and
// all guides finished. Dialogs show more content then.
void MakeSamplePlayer(server::Player& player);

// Accepts the game's terms on this device, so that no dialog asks for it before the home.
void AcceptTerms();

}  // namespace racer::app
