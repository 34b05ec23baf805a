#pragma once

#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

enum class SpriteFit {
  Stretched,
  Sliced,  // the sprite's border keeps its size, only the middle stretches
  Tiled    // repeats from the lower left
};
BOOST_DESCRIBE_ENUM(SpriteFit, Stretched, Sliced, Tiled)

// Fills a rectangle with a sprite. `unit` is the size of one of its pixels there, which borders and
// tiles go by.
void AddSprite(GraphicMesh& mesh, const Sprite& sprite, const Rect& place, SpriteFit fit,
               const Color& color, float unit = 1);

}  // namespace racer::engine
