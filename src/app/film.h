#pragma once

#include "app/options.h"

namespace racer::app {

// Plays a whole race, from the race button until the player is home again. Takes screenshots at
// regular intervals, draws them on one sheet, and prints how loud the race was.
void DrawFilm(const Options& options);

}  // namespace racer::app
