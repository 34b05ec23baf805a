#include "engine/effects/sprite_renderer.h"

namespace racer::engine {

RACER_COMPONENT(SpriteRenderer);

Vector2 SpriteRenderer::GetSize() const {
  const Vector2 own = sprite ? sprite->GetNativeSize() / sprite->GetPixelsPerUnit() : Vector2(0);
  return {size.x > 0 ? size.x : own.x, size.y > 0 ? size.y : own.y};
}

void SpriteRenderer::Draw(const Camera&, GraphicMesh& mesh) {
  if (!sprite || color.a <= 0) return;
  const Vector2 shown = GetSize(), corner = -shown * sprite->GetPivot();
  AddSprite(mesh, *sprite, {corner.x, corner.y, shown.x, shown.y}, fit, color,
            1 / sprite->GetPixelsPerUnit());
}

}  // namespace racer::engine
