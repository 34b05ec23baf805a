#pragma once

#include "progression/career_road/career_road_screens.h"

namespace racer::progression {

class CareerRoadDialog {
 public:
  // Set by the dialog when the program starts.
  static inline void (*ShowDialog)(CareerRoadDialogContext context) = nullptr;
};

}  // namespace racer::progression
