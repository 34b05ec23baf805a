/*
 * Calculates sizes and positions for two layout components. AdvancedLayoutElement caps a preferred
 * size at a maximum. CircleLayoutGroup spreads its children along a circle: Measure and Apply both
 * walk the Arc from GetArc, a start angle and a step in radians, so they must visit the children
 * in the same order.
 */
#include "core/screen/layout.h"

namespace racer::core {

RACER_COMPONENT(AdvancedLayoutElement);
RACER_COMPONENT(CircleLayoutGroup);

using engine::Axis;
using engine::RectTransform;
using engine::Vector2;

engine::WantedSize AdvancedLayoutElement::GetWantedSize(Axis axis) const {
  engine::WantedSize wanted = LayoutElement::GetWantedSize(axis);
  const bool isWidth = axis == Axis::Horizontal;
  if (isWidth ? useMaxWidth : useMaxHeight) {
    // Set only while the size of the same rect is queried, so that this element can be left out of
    // its own answer.
    ignoreOnGettingPreferredSize = true;
    const float others = engine::GetLayoutSize(GetRect(), axis).preferred;
    ignoreOnGettingPreferredSize = false;
    // With a maximum of 200, a preferred size of 300 becomes 200, and 120 stays 120.
    wanted.preferred = std::min(others, isWidth ? maxWidth : maxHeight);
  }
  return wanted;
}

CircleLayoutGroup::Arc CircleLayoutGroup::GetArc(int count) const {
  const float start = glm::radians(initAngle), sector = glm::radians(sectorAngle);
  const float gaps = static_cast<float>(count - 1);
  // gaps + 1 is the number of children: four of them stand 90 degrees apart.
  if (mode == LayoutMode::Hypodispersion) return {start, 2 * engine::Pi / (gaps + 1)};

  const float direction = sectorClockwise ? 1.0f : -1.0f;
  if (keepRadLen) {
    // An arc length divided by the radius is an angle in radians: 50 on a radius of 100 gives 0.5.
    const float step = direction * keepRadLenVal / radius;
    // Aligns the middle of the row with the middle of the sector. Three children in steps of 30
    // degrees in a sector of 90 begin 45 - 30 = 15 degrees into it.
    const float toMiddle = sectorAlignCenter ? direction * sector / 2 - step * gaps / 2 : 0;
    return {start + toMiddle, step};
  }
  if (sectorAlignCenter) {
    // Leaves one step free at each end: three children in a sector of 90 degrees stand at 22.5, 45
    // and 67.5.
    const float step = direction * sector / (gaps + 2);
    return {start + step, step};
  }
  // The outer children stand on the sector's edges. A single child has no gap to divide by and
  // stays at the start.
  return {start, gaps > 0 ? direction * sector / gaps : 0};
}

void CircleLayoutGroup::Measure(Axis axis) {
  const int i = static_cast<int>(axis);
  const std::vector<RectTransform*> children = GetLayoutChildren();
  const Arc arc = GetArc(static_cast<int>(children.size()));
  float low = 0, high = 0, angle = arc.start;
  for (const RectTransform* child : children) {
    const float place = (axis == Axis::Horizontal ? std::cos(angle) : std::sin(angle)) * radius;
    const float half = child->GetSize()[i] * child->GetLocalScale()[i] / 2;
    const bool isFirst = child == children.front();
    // The first child sets both bounds, because starting from 0 would always count the circle's
    // centre in.
    low = isFirst ? place - half : std::min(low, place - half);
    high = isFirst ? place + half : std::max(high, place + half);
    angle += arc.step;
  }
  SetWantedSize(axis, {radius, high - low});
}

void CircleLayoutGroup::Apply(Axis axis) {
  // Places the children in the vertical pass, on both axes, because all sizes are known by then.
  if (axis == Axis::Horizontal) return;
  const std::vector<RectTransform*> children = GetLayoutChildren();
  const Arc arc = GetArc(static_cast<int>(children.size()));
  float angle = arc.start;
  for (RectTransform* child : children) {
    // The size is read before the anchors change and set again afterwards, so the child keeps it.
    const Vector2 size = child->GetSize(), middle(0.5f);
    child->SetAnchors(middle, middle);
    child->SetPivot(middle);
    child->SetSize(size);
    const float depth = child->GetLocalPosition().z;
    child->SetLocalPosition({std::cos(angle) * radius, std::sin(angle) * radius, depth});
    angle += arc.step;
  }
}

}  // namespace racer::core
