#pragma once

#include "race/engine/battle/unit_states.h"

namespace racer::race {

// A part of the HUD that shows each applied frame. The HUD's root finds and feeds them.
class IFrameView {
 public:
  virtual ~IFrameView() = default;
  virtual void UpdateView(const UnitStateMap& unitStateMap) = 0;
};

}  // namespace racer::race
