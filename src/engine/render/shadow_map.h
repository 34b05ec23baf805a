#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/fingerprint.h"
#include "engine/render/frame_data.h"

namespace racer::engine {

class Camera;

// The depth of what a camera shows, as seen from the directional light.
class ShadowMap {
 public:
  ~ShadowMap();

  // Fits the map around everything that can cast a shadow into the camera's image, and stores its
  // position in `frame`. Returns false if nothing casts a shadow.
  bool Fit(const Camera& camera, Vector3 towardsLight, std::span<const Drawable> drawables,
           int newSize, FrameData& frame);
  // Draws the map. Static objects are drawn once and then copied from stillMap.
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
  // Fingerprints of the static objects and the map's position: in this image, in the last image,
  // and in stillMap.
  Fingerprint scenery, lastScenery, drawnScenery;
};

}  // namespace racer::engine
