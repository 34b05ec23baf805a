#pragma once

#include "core/dialog/dialog.h"

namespace racer::modes {

// Opens the screen on which the player prepares for a race. It may already be open below its
// wardrobe, which leads to races in which clothes can be won. If so, returns to it. Otherwise hides
// the wardrobe, because the stage behind the preparation is transparent.
template <class TDialog, class Context>
void OpenPreparation(Context context) {
  if (auto* const open = core::FindOpenNamed(engine::ClassName<TDialog>())) {
    open->CloseAbove();
  } else {
    core::Open<TDialog>(std::move(context), core::DialogShowOption::kStack);
  }
}

}  // namespace racer::modes
