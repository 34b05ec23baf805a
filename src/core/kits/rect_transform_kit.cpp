/*
 * Shifts between an element's pivot and its center by the pivot's distance from the middle, times
 * the size; SetPivot and CalcPivotPositionOffset also apply the x scale to both axes.
 */
#include "core/kits/rect_transform_kit.h"

namespace racer::core {

using engine::RectTransform;
using engine::Vector2;

namespace {

Vector2 GetOffsetToCenter(const RectTransform& rect) {
  return (Vector2(0.5f) - rect.GetPivot()) * rect.GetSize();
}

}  // namespace

void RectTransformKit::SetPivot(RectTransform& rect, Vector2 pivot) {
  // Must run before the old pivot is replaced. With width 100, scale 2 and a pivot going from 0 to
  // 0.5, `way` is -100, so the position moves by +100.
  const Vector2 way = (rect.GetPivot() - pivot) * rect.GetSize() * rect.GetLocalScale().x;
  rect.SetPivot(pivot);
  rect.SetAnchoredPosition(rect.GetAnchoredPosition() - way);
}

Vector2 RectTransformKit::CalcPivotPositionOffset(const RectTransform& rect) {
  return GetOffsetToCenter(rect) * rect.GetLocalScale().x;
}

Vector2 RectTransformKit::CenterPositionToPivotPosition(const RectTransform& rect, Vector2 point) {
  return point - GetOffsetToCenter(rect);
}
Vector2 RectTransformKit::PivotPositionToCenterPosition(const RectTransform& rect, Vector2 point) {
  return point + GetOffsetToCenter(rect);
}

}  // namespace racer::core
