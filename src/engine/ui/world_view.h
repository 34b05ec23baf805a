#pragma once

#include "engine/render/camera.h"
#include "engine/ui/graphic.h"

namespace racer::engine {

// A window in the interface to something in the 3D world, such as a turning model in a dialog. It
// brings its own camera, which looks at the subject and follows it.
class WorldView : public Graphic {
 public:
  Ref<Transform> subject;
  Vector3 eye{0, 1, -5};       // where the camera stands, seen from the subject
  Vector3 target{0, 0.6f, 0};  // where it looks
  float fieldOfView = 30;
  std::uint32_t layers = ~0u;  // a bit for each object layer that it shows

  const Ref<Camera>& GetCamera() const { return camera; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  void FitPicture();

  Ref<Camera> camera;
  Ref<RenderTexture> picture;

  BOOST_DESCRIBE_CLASS(WorldView, (Graphic), (subject, eye, target, fieldOfView, layers), (), ())
};

}  // namespace racer::engine
