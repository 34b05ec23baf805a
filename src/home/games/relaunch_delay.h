#pragma once

namespace racer::home {

// Whether the player is in a mini-game, or has not yet seen the result of a draw or a star-up. A
// relaunch must wait until this is false. A page on which the player can only start a draw does not
// count.
bool MustDelayRelaunch();

}  // namespace racer::home
