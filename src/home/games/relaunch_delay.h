#pragma once

namespace racer::home {

// Whether a relaunch must wait, because the player is in a mini-game or has not yet seen the result
// of a draw or a star-up.
bool MustDelayRelaunch();

}  // namespace racer::home
