#pragma once

#include "engine/render/shader.h"

namespace racer::engine {

class Atmosphere;
class Camera;

// Draws a texture over the whole viewport.
class CopyShader {
 public:
  CopyShader();
  void Draw(std::uint32_t texture) const;

 private:
  Shader shader;
};

// Fills the viewport with the sky, a gradient that starts at the horizon.
class SkyShader {
 public:
  SkyShader();
  void Draw(const Camera& camera, const Atmosphere& air) const;

 private:
  Shader shader;
  int corner, across, upward, top, middle, bottom;
};

}  // namespace racer::engine
