#pragma once

#include <boost/describe.hpp>
#include <string_view>

#include "engine/render/texture.h"

namespace racer::engine {

enum class Blend { Solid, Alpha, Additive };
BOOST_DESCRIBE_ENUM(Blend, Solid, Alpha, Additive)

// How a surface looks; all of it may change at any time.
struct Surface {
  Color color;  // times the vertex colours; above 1 it outshines the light
  // Other than solid ones come after those, without writing depth and without a shadow. A solid
  // surface whose colour gets an alpha below 1 blends too.
  Blend blend = Blend::Solid;
  float glow = 0;       // 0 to 1: shines by itself, whatever the light
  float greyscale = 0;  // 0 to 1
  float whiteness = 0;  // 0 to 1: flashes white
  float softness = 0;   // how far light reaches around the edge; athletes have 0.3
  float rim = 0;        // light along the outline; athletes have 1
  float highlight = 0;  // a small shine; eyes have 0.5
  bool isLit = true;    // else the plain colour, without light and fog
  Ref<Texture> texture = nullptr;
  Vector2 textureScale{1}, textureOffset{0};

  BOOST_DESCRIBE_CLASS(Surface, (),
                       (color, blend, glow, greyscale, whiteness, softness, rim, highlight, isLit,
                        textureScale, textureOffset),
                       (), ())
};

// A surface that many share: a change shows on everything that wears it. A renderer that needs a
// look of its own asks for it with MeshRenderer::GetOwnMaterial. FindAsset<Material>("GrayScale")
// gives one of assets/materials.json.
class Material : public GraphicsObject, public Surface {
 public:
  // Also copies another material.
  static Material& Create(const Surface& surface = {});

  // By the names that authored data uses, such as "_Color". Null: no such property.
  Color* FindColor(std::string_view property);
  float* FindFloat(std::string_view property);

 private:
  friend class Graphic;
  friend class WorldGraphic;
  friend class MeshRenderer;
  explicit Material(const Surface& surface) : Surface(surface) {}

  int wearer = 0;  // instance id of the only component that wears it, 0 when shared
};

}  // namespace racer::engine
