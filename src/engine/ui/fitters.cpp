/*
 * Sizes rectangles during layout. SizeToContent takes over the measured size of the content, while
 * KeepAspect derives one side from the other, or both from the parent. KeepAspect also remembers
 * the sizes it has seen, so that HasChanged can tell when they differ.
 */
#include "engine/ui/fitters.h"

namespace racer::engine {

RACER_COMPONENT(SizeToContent);
RACER_COMPONENT(KeepAspect);

void SizeToContent::SetWidth(Fit value) {
  width = value;
  MarkLayout(GetRect());
}

void SizeToContent::SetHeight(Fit value) {
  height = value;
  MarkLayout(GetRect());
}

void SizeToContent::Measure(Axis axis) {
  const Fit fit = axis == Axis::Horizontal ? width : height;
  if (fit == Fit::Keep) return;
  const WantedSize wanted = GetLayoutSize(GetRect(), axis);
  const float length = fit == Fit::Min ? wanted.min : wanted.preferred;
  axis == Axis::Horizontal ? GetRect().SetWidth(length) : GetRect().SetHeight(length);
}

Vector2 KeepAspect::GetParentSize() const {
  const SceneObject* parent = GetObject().GetParent();
  return parent && parent->GetRect() ? parent->GetRect()->GetSize() : Vector2(0);
}

void KeepAspect::Apply(Axis axis) {
  RectTransform& rect = GetRect();
  if (mode == AspectMode::HeightFollowsWidth) {
    if (axis == Axis::Vertical) rect.SetHeight(rect.GetWidth() / aspect);
  } else if (mode == AspectMode::WidthFollowsHeight) {
    if (axis == Axis::Horizontal) rect.SetWidth(rect.GetHeight() * aspect);
  } else if (axis == Axis::Horizontal) {
    // Sets both sides in the horizontal pass. In a parent of 200 x 100 with an aspect of 1,
    // FitsInside gives 100 x 100 and Covers gives 200 x 200.
    const Vector2 room = GetParentSize();
    const bool isWide = room.x > room.y * aspect;
    const float height = isWide == (mode == AspectMode::FitsInside) ? room.y : room.x / aspect;
    rect.SetAnchors(Vector2(0.5f), Vector2(0.5f));
    rect.SetSizeDelta({height * aspect, height});
    // Centers the rectangle for any pivot: with a pivot at 0 and a width of 100, it is placed at
    // -50.
    rect.SetAnchoredPosition((rect.GetPivot() - 0.5f) * rect.GetSizeDelta());
  }
}

bool KeepAspect::HasChanged() const {
  return seenSize != GetRect().GetSize() || seenParentSize != GetParentSize();
}

void KeepAspect::Remember() {
  seenSize = GetRect().GetSize();
  seenParentSize = GetParentSize();
}

}  // namespace racer::engine
