#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::core {

// Ways between the pivot of an interface element and its middle.
class RectTransformKit {
 public:
  // The element stays where it is seen.
  static void SetPivot(engine::RectTransform& rect, engine::Vector2 pivot);
  // From the pivot to the middle, with the element's scale.
  static engine::Vector2 CalcPivotPositionOffset(const engine::RectTransform& rect);

  // Where the pivot stands when the middle is at the point, and the reverse; without the scale.
  static engine::Vector2 CenterPositionToPivotPosition(const engine::RectTransform& rect,
                                                       engine::Vector2 point);
  static engine::Vector2 PivotPositionToCenterPosition(const engine::RectTransform& rect,
                                                       engine::Vector2 point);
};

}  // namespace racer::core
