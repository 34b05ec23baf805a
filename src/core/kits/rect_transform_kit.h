#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::core {

// Converts between the pivot and the center of an interface element.
class RectTransformKit {
 public:
  // Changes the pivot without moving the element on the screen.
  static void SetPivot(engine::RectTransform& rect, engine::Vector2 pivot);
  // The vector from the pivot to the center, multiplied by the element's scale.
  static engine::Vector2 CalcPivotPositionOffset(const engine::RectTransform& rect);

  // Convert the position of the center to the position of the pivot, and back. Both ignore the
  // scale.
  static engine::Vector2 CenterPositionToPivotPosition(const engine::RectTransform& rect,
                                                       engine::Vector2 point);
  static engine::Vector2 PivotPositionToCenterPosition(const engine::RectTransform& rect,
                                                       engine::Vector2 point);
};

}  // namespace racer::core
