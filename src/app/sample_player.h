#pragma once

namespace racer::server {
class Player;
}

namespace racer::app {

// Makes a new player one who has played for some weeks: with athletes, a home and full pockets, and
// past all guides. Dialogs show more with him.
void MakeSamplePlayer(server::Player& player);

}  // namespace racer::app
