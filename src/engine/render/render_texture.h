#pragma once

#include "engine/render/texture.h"

namespace racer::engine {

// A texture that a camera draws into instead of the screen: Camera::target. Where nothing was drawn
// it keeps the camera's background; its colours are premultiplied by alpha, so show it with factors
// ONE, ONE_MINUS_SRC_ALPHA.
class RenderTexture : public Texture {
 public:
  static RenderTexture& Create(int width, int height);
  ~RenderTexture() override;

  std::uint32_t GetFramebuffer() const { return framebuffer; }

 private:
  RenderTexture(int width, int height);

  std::uint32_t framebuffer = 0, depthBuffer = 0;
};

}  // namespace racer::engine
