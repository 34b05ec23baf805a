#pragma once

#include "engine/effects/world_graphic.h"

namespace racer::engine {

enum class SpriteFit {
  Stretched,
  Sliced,  // the sprite's border keeps its size, the middle stretches
  Tiled    // repeated from the lower left
};
BOOST_DESCRIBE_ENUM(SpriteFit, Stretched, Sliced, Tiled)

// Shows a sprite in the world, seen from both sides; its pivot stands on the object's origin.
class SpriteRenderer : public WorldGraphic {
 public:
  Ref<Sprite> sprite;
  Color color;
  Vector2 size{0};  // in world units; 0: as large as the sprite's own pixels per unit make it
  SpriteFit fit = SpriteFit::Stretched;

  // The size that is drawn.
  Vector2 GetSize() const;

 protected:
  void Draw(const Camera& camera, GraphicMesh& mesh) override;
  Matrix4 GetMeshMatrix() const override;  // the mesh counts in the sprite's pixels

 private:
  BOOST_DESCRIBE_CLASS(SpriteRenderer, (WorldGraphic), (sprite, color, size, fit), (), ())
};

}  // namespace racer::engine
