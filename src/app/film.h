#pragma once

#include "app/options.h"

namespace racer::app {

// Plays a whole race, from the race button until the player is home again, and draws it on one
// sheet with a screenshot at regular intervals. Prints how loud the race was.
void DrawFilm(const Options& options);

}  // namespace racer::app
