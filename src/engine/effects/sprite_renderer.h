#pragma once

#include "engine/effects/world_graphic.h"

namespace racer::engine {

enum class SpriteFit {
  Stretched,
  Sliced,  // the sprite's border keeps its size, the middle stretches
  Tiled    // repeated from the lower left
};
BOOST_DESCRIBE_ENUM(SpriteFit, Stretched, Sliced, Tiled)

// Shows a sprite in the world, visible from both sides, with its pivot at the object's origin.
class SpriteRenderer : public WorldGraphic {
 public:
  Ref<Sprite> sprite;
  Color color;
  Vector2 size{0};  // in world units; 0 uses the sprite's size and pixels per unit
  SpriteFit fit = SpriteFit::Stretched;

  // The size that is drawn.
  Vector2 GetSize() const;

 protected:
  void Draw(const Camera& camera, GraphicMesh& mesh) override;
  Matrix4 GetMeshMatrix() const override;  // the mesh is in pixels of the sprite

 private:
  BOOST_DESCRIBE_CLASS(SpriteRenderer, (WorldGraphic), (sprite, color, size, fit), (), ())
};

}  // namespace racer::engine
