#pragma once

#include "engine/math/math.h"

namespace racer::engine {

class Atmosphere;
class Camera;

// What all surfaces of one camera's picture share, in the layout of the shaders' Frame block.
struct FrameData {
  static constexpr std::size_t MaxSpots = 2;

  Matrix4 viewProjection{1};
  Matrix4 shadow{1};          // from the world to the shadow map, 0 to 1
  Vector4 eye{0};             // position; w is 1 for orthographic cameras
  Vector4 forward{0};         // of the camera
  Vector4 lightDirection{0};  // towards the light; w is the shadow's strength
  Vector4 lightColor{0};      // linear, times intensity; w is the width of a shadow map's texel
  Vector4 skyLight{0}, groundLight{0};
  Vector4 fogColor{0};  // w is 1 when there is fog
  Vector4 fogRange{0};  // near, 1 / (far - near); then for shadows: end, texel as a part of 1
  Vector4 spotPosition[MaxSpots]{};   // w is 1 / range, 0 when there is none
  Vector4 spotDirection[MaxSpots]{};  // towards the light; w is the cosine at the cone's edge
  Vector4 spotColor[MaxSpots]{};

  // The camera, the lights and the air on the layers that it sees; no shadow yet.
  explicit FrameData(const Camera& camera);
};

// The air that counts for a camera; null when there is none.
const Atmosphere* FindAtmosphere(const Camera& camera);

}  // namespace racer::engine
