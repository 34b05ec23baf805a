#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/frame_data.h"

namespace racer::engine {

class Camera;

// What the sun sees of the part of the scene that a camera shows.
class ShadowMap {
 public:
  ~ShadowMap();

  // Fits the map around all that can throw a shadow into the camera's picture and notes it in the
  // frame; false when nothing does.
  bool Fit(const Camera& camera, Vector3 towardsLight, std::span<const Drawable> drawables,
           int newSize, FrameData& frame);
  void Draw(std::uint32_t bonesBuffer);
  std::uint32_t GetTexture() const { return texture; }

 private:
  void Resize(int newSize);

  DrawList casters;
  int size = 0;
  std::uint32_t texture = 0, framebuffer = 0;
};

}  // namespace racer::engine
