#pragma once

namespace racer::server {
class Player;
}

namespace racer::app {

// Makes a new player one who has played for some weeks: with athletes, a home and full pockets, and
// past all guides. Dialogs show more with him.
void MakeSamplePlayer(server::Player& player);

// Whoever plays on this device has agreed to the game's terms, so that no question stands before
// the home.
void GiveConsent();

}  // namespace racer::app
