#pragma once

namespace racer::core {

// What only some machines have. Where nobody hears what players think of the game, nobody is asked,
// and where nothing shakes, no setting offers it.
bool HearsOpinions();
bool CanVibrate();

}  // namespace racer::core
