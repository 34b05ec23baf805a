#pragma once

#include "engine/render/shader.h"

namespace racer::engine {

class Atmosphere;
class Camera;

// Puts a texture over the whole picture.
class CopyShader {
 public:
  CopyShader();
  void Draw(std::uint32_t texture) const;

 private:
  Shader shader;
};

// Fills the picture with the sky, a gradient that rises from the horizon.
class SkyShader {
 public:
  SkyShader();
  void Draw(const Camera& camera, const Atmosphere& air) const;

 private:
  Shader shader;
  int corner, across, upwards, top, middle, bottom;
};

}  // namespace racer::engine
