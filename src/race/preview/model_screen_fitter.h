#pragma once

#include <array>

#include "engine/camera/camera_blender.h"
#include "engine/camera/target_group.h"
#include "engine/render/mesh.h"

namespace racer::race {

// Keeps a whole model in view of the camera that shows it.
class ModelScreenFitter : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> modelContainer;
  engine::Ref<engine::SceneObject> markerParent;
  engine::Ref<engine::CameraBlender> cameraBlender;  // on the model's camera
  engine::Ref<engine::TargetGroup> targetGroup;  // the points that its virtual camera keeps in view

  // Measures the model and moves the camera at once.
  void EnsureModelVisible();
  // Cameras of higher depth draw later.
  void SetDepth(float depth);
  float GetDefaultDepth() const { return DefaultDepth; }
  const engine::Bounds& GetModelBounds() const { return ModelBounds; }

  void OnCreated() override;

 private:
  engine::Bounds ModelBounds;  // in world space; empty if there is no model
  std::array<engine::Ref<engine::Transform>, 8> targetTransforms;  // corners of ModelBounds
  float DefaultDepth = 0;

  BOOST_DESCRIBE_CLASS(ModelScreenFitter, (Component),
                       (modelContainer, markerParent, cameraBlender, targetGroup), (), ())
};

}  // namespace racer::race
