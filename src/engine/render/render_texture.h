#pragma once

#include "engine/render/fingerprint.h"
#include "engine/render/texture.h"

namespace racer::engine {

// A texture that a camera draws into instead of the screen; see Camera::target. Where nothing is
// drawn, it has the camera's background. Colors are premultiplied by alpha, so show it with the
// blend factors ONE, ONE_MINUS_SRC_ALPHA.
class RenderTexture : public Texture {
 public:
  static RenderTexture& Create(int width, int height, bool hasSmoothEdges = true);
  ~RenderTexture() override;

  // Returns the framebuffer to draw into. Call Finish afterwards, so that the texture shows the
  // result. The framebuffer is created on first use, because it needs much memory.
  std::uint32_t GetFramebuffer();
  // Set `endsPicture` if the texture will be cleared before it is drawn into again. This saves
  // memory bandwidth.
  void Finish(bool endsPicture = false) const;
  // Returns a framebuffer for reading the finished pixels.
  std::uint32_t GetFinishedFramebuffer() const { return framebuffer; }

  // Fingerprint of the current content. If the next image has the same fingerprint, it is not
  // drawn. Empty for content that is always drawn again, such as particles.
  std::optional<Fingerprint> shown;

 private:
  RenderTexture(int width, int height, bool hasSmoothEdges);
  void AddBuffers();

  bool hasSmoothEdges;
  std::uint32_t framebuffer = 0, smoothFramebuffer = 0;
  std::uint32_t depthBuffer = 0, smoothColorBuffer = 0;
};

}  // namespace racer::engine
