#pragma once

#include "app/options.h"

namespace racer::app {

// Plays a whole race as a player does, from the race button to home, and draws it on one sheet: a
// picture every so many seconds. Tells how loud the race was.
void DrawFilm(const Options& options);

}  // namespace racer::app
