#pragma once

#include "engine/render/camera.h"
#include "engine/ui/graphic.h"

namespace racer::engine {

// Shows something from the 3D world in the interface, such as a rotating model in a dialog. It
// creates a camera that follows the subject. A subject below the view's own object is moved to a
// separate place in the world, so that no other view shows it.
class WorldView : public Graphic {
 public:
  Ref<Transform> subject;
  // Position and target of the camera, relative to the subject and scaled with it.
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
