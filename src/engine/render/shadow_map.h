#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/fingerprint.h"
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
  // What stands still is drawn once and copied from then on.
  void Draw(std::uint32_t bonesBuffer);
  std::uint32_t GetTexture() const { return map.texture; }

 private:
  struct DepthPicture {
    std::uint32_t texture = 0, framebuffer = 0;
    void Make(int size);
    void Clear() const;
    void Free();
  };
  void Resize(int newSize);
  void AddStill(const Drawable& drawable);
  void CopyStill() const;

  DrawList movers, still;
  int size = 0;
  DepthPicture map, stillMap;
  // What stands still, where the map lies: of this picture, of the last one, and in the still map.
  Fingerprint scenery, lastScenery, drawnScenery;
};

}  // namespace racer::engine
