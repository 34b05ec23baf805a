#pragma once

#include "athletes/roster/athlete_screens.h"

namespace racer::modes {

// Opens the screen on which the player prepares for a race. It may already be open below its
// wardrobe, which leads to races in which clothes can be won. If so, returns to it.
template <class TDialog, class Context>
void OpenPreparation(Context context) {
  if (core::IsOpen<TDialog>()) return core::Close<athletes::AthleteDetailDialog>();
  core::Open<TDialog>(std::move(context));
}

}  // namespace racer::modes
