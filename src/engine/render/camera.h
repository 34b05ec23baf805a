#pragma once

#include <vector>

#include "engine/render/render_texture.h"
#include "engine/scene/transform.h"

namespace racer::engine {

struct Ray {
  Vector3 origin{0}, direction{0, 0, 1};
  Vector3 At(float distance) const { return origin + direction * distance; }
};

// An eye on the scene. Cameras draw in the order of their depth, the later over the earlier. Screen
// points are pixels from the lower left; z is the distance from the camera.
class Camera : public Component {
 public:
  bool isOrthographic = false;
  float fieldOfView = 60;      // vertical, degrees
  float lensShift = 0;         // moves what is seen up by this share of half the picture's height
  float orthographicSize = 5;  // half the height in world units
  float nearPlane = 0.1f, farPlane = 1000;
  float depth = 0;
  std::uint32_t layers = ~0u;  // a bit for each object layer that it sees
  bool clearsColor = true;     // else it draws over what is there, with a fresh depth
  Color background{0, 0, 0, 1};
  Ref<RenderTexture> target;  // none: the screen

  // All that are active and enabled, by depth.
  static const std::vector<Camera*>& GetAll();

  Matrix4 GetView() const;
  Matrix4 GetProjection() const;
  Vector2 GetPixelSize() const;  // of what it draws into
  float GetAspect() const;       // width by height
  Vector3 WorldToScreen(Vector3 world) const;
  Vector3 ScreenToWorld(Vector3 screen) const;
  Vector3 WorldToViewport(Vector3 world) const;  // 0 to 1
  Ray ScreenToRay(Vector2 screen) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  BOOST_DESCRIBE_CLASS(Camera, (Component),
                       (isOrthographic, fieldOfView, lensShift, orthographicSize, nearPlane,
                        farPlane, depth, layers, clearsColor, background, target),
                       (), ())
};

// When a painter's turn comes for each camera: World content lies among the solid things and is
// hidden by them (particles, trails), Overlay content covers the whole 3D picture (the interface,
// and world sprites that must stand above it).
enum class PaintStage { World, Overlay };

// Paints flat, sorted content into the picture of each camera. Registered by the system that owns
// it; called with the camera's target bound, alpha blending on, culling and writing of depth off;
// the depth test is on in the World stage only. A painter may leave any state behind. Colours are
// sRGB as authored.
class Painter {
 public:
  virtual ~Painter() = default;
  virtual void Paint(const Camera& camera) = 0;
  // Whether it has anything for the picture of that camera.
  virtual bool HasContent(const Camera& camera) = 0;
};
void AddPainter(Painter* painter, PaintStage stage = PaintStage::Overlay);
void RemovePainter(Painter* painter);

}  // namespace racer::engine
