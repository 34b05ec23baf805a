#pragma once

#include "engine/math/math.h"

namespace racer::engine {

class Atmosphere;
class Camera;

// The camera, light and fog for all surfaces in an image, in the layout of the shaders' Frame
// block.
struct FrameData {
  static constexpr std::size_t MaxSpots = 2;

  Matrix4 viewProjection{1};
  Matrix4 shadow{1};          // from world space to the shadow map, whose coordinates are 0 to 1
  Vector4 eye{0};             // position of the camera; w is 1 for orthographic cameras
  Vector4 forward{0};         // the direction in which the camera looks
  Vector4 lightDirection{0};  // toward the light; w is the strength of the shadow
  Vector4 lightColor{0};      // linear, times intensity; w is the width of a shadow texel in meters
  Vector4 skyLight{0}, groundLight{0};
  Vector4 fogColor{0};  // w is 1 when there is fog
  // Near, 1 / (far - near), the distance at which shadows end, and 1 / the width of the shadow map
  // in texels.
  Vector4 fogRange{0};
  Vector4 spotPosition[MaxSpots]{};   // w is 1 / range, or 0 if unused
  Vector4 spotDirection[MaxSpots]{};  // toward the light; w is the cosine at the cone's edge
  Vector4 spotColor[MaxSpots]{};

  // Uses the lights and the atmosphere on the camera's layers. ShadowMap::Fit adds the values for
  // shadows.
  explicit FrameData(const Camera& camera);
};

// Returns the atmosphere that applies to a camera, or null.
const Atmosphere* FindAtmosphere(const Camera& camera);

}  // namespace racer::engine
