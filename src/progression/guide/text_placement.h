#pragma once

#include <vector>

#include "engine/math/math.h"

namespace racer::progression {

// Finds the place where a guide's text hides the least of what it is about. A place is the center
// of the text.
struct TextPlacement {
  engine::Vector2 low{0}, high{0};     // limits of the place
  std::vector<engine::Rect> parts;     // the text and the coach, relative to the place
  std::vector<engine::Rect> subjects;  // what the text is about

  // Returns the best place. If there are several, returns the closest one.
  engine::Vector2 FindPlace(engine::Vector2 wanted) const;
  // Whether the text is within the limits at this place, and hides nothing.
  bool IsFree(engine::Vector2 place) const;

 private:
  float GetHidden(engine::Vector2 place) const;
};

}  // namespace racer::progression
