/*
 * Draws a sprite as a mesh measured in the sprite's own pixels, which the mesh matrix scales back
 * to world units.
 */
#include "engine/effects/sprite_renderer.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/ui/sprite_mesh.h"

namespace racer::engine {

RACER_COMPONENT(SpriteRenderer);

Vector2 SpriteRenderer::GetSize() const {
  // Each axis falls back on its own, so a size of {3, 0} keeps the sprite's own height.
  const Vector2 own = sprite ? sprite->GetNativeSize() / sprite->GetPixelsPerUnit() : Vector2(0);
  return {size.x > 0 ? size.x : own.x, size.y > 0 ? size.y : own.y};
}

Matrix4 SpriteRenderer::GetMeshMatrix() const {
  const float unit = sprite ? 1 / sprite->GetPixelsPerUnit() : 1;
  return glm::scale(GetTransform().GetMatrix(), Vector3(unit));
}

void SpriteRenderer::Draw(const Camera&, GraphicMesh& mesh) {
  if (!sprite || !sprite->GetTexture() || color.a <= 0) return;
  // At 100 pixels per unit, a width of 3 units with a pivot of 0.5 runs from -150 to 150 pixels.
  const Vector2 shown = GetSize() * sprite->GetPixelsPerUnit(),
                corner = -shown * sprite->GetPivot();
  const Piece whole{{corner.x, corner.y, shown.x, shown.y}, sprite->GetCoordinates()};
  Painting painting(mesh, sprite->GetTexture(), color);
  if (fit == SpriteFit::Sliced) {
    Slice(painting, whole, sprite->GetBorder(), sprite->GetNativeSize());
  } else if (fit == SpriteFit::Tiled) {
    Tile(painting, whole, sprite->GetNativeSize());
  } else {
    painting.Add(whole);
  }
}

}  // namespace racer::engine
