/*
 * Tests points against a rectangle with rounded corners, and reports a structure change when a
 * mask is enabled or disabled.
 */
#include "engine/ui/mask.h"

#include "engine/ui/canvas_content.h"

namespace racer::engine {

RACER_COMPONENT(Mask);

float Mask::GetRoundness() const {
  const Vector2 size = GetRect().GetSize();
  return std::clamp(radius, 0.0f, std::max(std::min(size.x, size.y) / 2, 0.0f));
}

bool Mask::Contains(Vector2 localPoint) const {
  const Rect rect = GetRect().GetLocalRect();
  if (!rect.Contains(localPoint)) return false;
  const float roundness = GetRoundness();
  const Vector2 half(rect.width / 2, rect.height / 2);
  // How far the point lies beyond the inner rectangle whose corners are the centers of the arcs.
  // Both parts are above 0 only in a corner.
  const Vector2 beyond =
      glm::max(glm::abs(localPoint - rect.Center()) - half + roundness, Vector2(0));
  return glm::length(beyond) <= roundness;
}

void Mask::OnEnabled() { CanvasContent::MarkStructureChanged(); }
void Mask::OnDisabled() { CanvasContent::MarkStructureChanged(); }

}  // namespace racer::engine
