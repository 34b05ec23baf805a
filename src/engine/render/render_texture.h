#pragma once

#include "engine/render/fingerprint.h"
#include "engine/render/texture.h"

namespace racer::engine {

// A texture that a camera draws into instead of the screen: Camera::target. Where nothing was drawn
// it keeps the camera's background; its colours are premultiplied by alpha, so show it with factors
// ONE, ONE_MINUS_SRC_ALPHA.
class RenderTexture : public Texture {
 public:
  static RenderTexture& Create(int width, int height, bool hasSmoothEdges = true);
  ~RenderTexture() override;

  // The framebuffer to draw into; Finish then makes what was drawn show in the texture. It takes
  // much memory and is there from the first picture on.
  std::uint32_t GetFramebuffer();
  // The last one of a picture ends it: nobody draws on before the next one is cleared.
  void Finish(bool endsPicture = false) const;
  // Holds the finished pixels.
  std::uint32_t GetFinishedFramebuffer() const { return framebuffer; }

  // Of what it shows, so that the same is not drawn again; none for what moves by itself.
  std::optional<Fingerprint> shown;

 private:
  RenderTexture(int width, int height, bool hasSmoothEdges);
  void AddBuffers();

  bool hasSmoothEdges;
  std::uint32_t framebuffer = 0, smoothFramebuffer = 0;
  std::uint32_t depthBuffer = 0, smoothColorBuffer = 0;
};

}  // namespace racer::engine
