#pragma once

#include <boost/describe.hpp>
#include <string_view>

#include "engine/render/texture.h"

namespace racer::engine {

enum class Blend { Solid, Alpha, Additive };
BOOST_DESCRIBE_ENUM(Blend, Solid, Alpha, Additive)

// How a surface looks. Everything may be changed at any time.
struct Surface {
  Color color;  // multiplied by the vertex colors; may be above 1
  // Alpha and Additive surfaces are drawn after solid ones, without writing depth or casting a
  // shadow. A solid surface also blends while its color's alpha is below 1.
  Blend blend = Blend::Solid;
  float glow = 0;       // 0 to 1: light that the surface emits, whatever the lighting is
  float greyscale = 0;  // 0 to 1
  float whiteness = 0;  // 0 to 1: blends to white
  float softness = 0;   // how far light wraps around the surface; 0.3 for athletes
  float rim = 0;        // light along the outline; 1 for athletes
  float highlight = 0;  // a small specular highlight; 0.5 for eyes
  bool isLit = true;    // if false: the plain color, without light and fog
  Ref<Texture> texture = nullptr;
  Vector2 textureScale{1}, textureOffset{0};

  BOOST_DESCRIBE_CLASS(Surface, (),
                       (color, blend, glow, greyscale, whiteness, softness, rim, highlight, isLit,
                        textureScale, textureOffset),
                       (), ())
};

// A surface that many renderers share: changing it affects all of them. To change the look of a
// single renderer, use MeshRenderer::GetOwnMaterial. FindAsset<Material>("GrayScale") returns a
// material from assets/materials.json.
class Material : public GraphicsObject, public Surface {
 public:
  // To copy a material, pass it as `surface`.
  static Material& Create(const Surface& surface = {});

  // Find a property by its name in assets, such as "_Color". Null if there is none.
  Color* FindColor(std::string_view property);
  float* FindFloat(std::string_view property);

 private:
  friend class Graphic;
  friend class WorldGraphic;
  friend class MeshRenderer;
  explicit Material(const Surface& surface) : Surface(surface) {}

  int soleUser = 0;  // instance id of the only component that uses it, or 0 if shared
};

}  // namespace racer::engine
