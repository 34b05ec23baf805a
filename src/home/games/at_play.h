#pragma once

namespace racer::home {

// Whether the player is in one of the home's games, or has yet to see what has come of a draw or of
// a star-up: a new launch would take that from him. Where he only could draw, it takes nothing.
bool IsAtPlay();

}  // namespace racer::home
