/*
 * Draws text in the world by laying it out in canvas units and scaling the mesh down by
 * WorldUnits. The width is in object units, so GetBox divides by that factor, while GetWidthOf
 * multiplies the measured size by it.
 */
#include "engine/text/world_text.h"

#include "engine/data/templates.h"

namespace racer::engine {
namespace {

constexpr float WorldUnits = 0.01f;  // per canvas unit

RACER_COMPONENT(WorldText);
RACER_TEMPLATE_CHECK(WorldText, [](const WorldText& text) { return text.FindTemplateError(); });

}  // namespace

WorldText::WorldText() { SetColor(ColorOfFace); }

void WorldText::OnCreated() {
  WorldGraphic::OnCreated();
  TakeColorOfFace();
  // The width is still 0 in the constructor, so fitting is decided here.
  SetFits(width > 0);
}

float WorldText::GetWidthOf(std::string_view words) const {
  const float needed = GetPreferredSizeOf(words).x * WorldUnits;
  return width > 0 ? std::min(needed, width) : needed;
}

Rect WorldText::GetBox() const {
  // A width of 3 gives 300 canvas units, from -150 to 150.
  const float room = width / WorldUnits;
  return {-room / 2, 0, room, 0};
}

Matrix4 WorldText::GetMeshMatrix() const {
  return glm::scale(GetTransform().GetMatrix(), Vector3(WorldUnits));
}

}  // namespace racer::engine
