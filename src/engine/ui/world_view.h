#pragma once

#include "engine/render/camera.h"
#include "engine/ui/graphic.h"

namespace racer::engine {

// A window in the interface to something in the 3D world, such as a turning model in a dialog. It
// brings its own camera, which looks at the subject and follows it. A subject that stands below the
// view itself gets a place of its own in the world, so that no other view shows it.
class WorldView : public Graphic {
 public:
  Ref<Transform> subject;
  // Where the camera stands and looks, seen from the subject and in its measure.
  Vector3 eye{0, 1, -5};
  Vector3 target{0, 0.6f, 0};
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
  void SeparateSubject();

  Ref<Camera> camera;
  Ref<RenderTexture> picture;
  std::size_t spot = 0;

  BOOST_DESCRIBE_CLASS(WorldView, (Graphic), (subject, eye, target, fieldOfView, layers), (), ())
};

}  // namespace racer::engine
