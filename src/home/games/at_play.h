#pragma once

namespace racer::home {

// Whether the player is in one of the home's games, draws something or raises an athlete's stars,
// or sees what has come of it: a new launch would take that from him.
bool IsAtPlay();

}  // namespace racer::home
