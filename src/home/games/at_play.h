#pragma once

namespace racer::home {

// Whether the player is in one of the home's games, or sees how it has ended.
bool IsAtPlay();

}  // namespace racer::home
