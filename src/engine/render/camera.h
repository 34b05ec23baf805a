#pragma once

#include <vector>

#include "engine/render/render_texture.h"
#include "engine/scene/transform.h"

namespace racer::engine {

struct Ray {
  Vector3 origin{0}, direction{0, 0, 1};
  Vector3 At(float distance) const { return origin + direction * distance; }
};

// A view of the scene. Cameras draw in the order of their depth, later ones over earlier ones.
// Screen points are in pixels from the lower left; z is the distance from the camera.
class Camera : public Component {
 public:
  bool isOrthographic = false;
  float fieldOfView = 60;      // vertical, degrees
  float lensShift = 0;         // moves the image up by this fraction of half its height
  float orthographicSize = 5;  // half the height in world units
  float nearPlane = 0.1f, farPlane = 1000;
  float depth = 0;
  std::uint32_t layers = ~0u;  // a bit for each object layer that it shows
  bool clearsColor = true;     // if false, keeps the existing colors and clears only the depth
  Color background{0, 0, 0, 1};
  Ref<RenderTexture> target;  // null for the screen

  // Returns all active and enabled cameras, sorted by depth.
  static const std::vector<Camera*>& GetAll();

  Matrix4 GetView() const;
  Matrix4 GetProjection() const;
  Vector2 GetPixelSize() const;  // of its target, or of the screen
  float GetAspect() const;       // width / height
  float GetPixelsPerMeter(float distance) const;
  Vector3 WorldToScreen(Vector3 world) const;
  Vector3 ScreenToWorld(Vector3 screen) const;
  Vector3 WorldToViewport(Vector3 world) const;  // x and y from 0 to 1
  Ray ScreenToRay(Vector2 screen) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  BOOST_DESCRIBE_CLASS(Camera, (Component),
                       (isOrthographic, fieldOfView, lensShift, orthographicSize, nearPlane,
                        farPlane, depth, layers, clearsColor, background, target),
                       (), ())
};

// Draws the camera's image into its target immediately, even if the camera is disabled.
void DrawNow(const Camera& camera);

// Determines when a painter is called for a camera. World content, such as particles and trails, is
// hidden by solid surfaces in front of it. Overlay content covers the whole 3D image: the
// interface, and world sprites that must be on top.
enum class PaintStage { World, Overlay };

// Draws flat, sorted content, such as the interface and particles, for each camera. Called with the
// camera's target bound, alpha blending on, and culling and depth writes off; the depth test is on
// only in the World stage. A painter need not restore any OpenGL state. Colors are sRGB, as in
// assets.
class Painter {
 public:
  virtual ~Painter() = default;
  virtual void Paint(const Camera& camera) = 0;
  // Whether Paint would draw anything for that camera.
  virtual bool HasContent(const Camera& camera) = 0;
};
void AddPainter(Painter* painter, PaintStage stage = PaintStage::Overlay);
void RemovePainter(Painter* painter);

}  // namespace racer::engine
