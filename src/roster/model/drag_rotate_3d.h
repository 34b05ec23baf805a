#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Camera;
}

namespace racer::roster {

// Lets the player rotate a model by dragging near it. The model is the first child.
class DragRotate3D : public engine::Component {
 public:
  engine::Ref<engine::Camera> curCamera;  // renders the model
  bool CanRotate = true;                  // off while the model moves by itself

  // Whether a touch has just begun outside the interface.
  bool CanCalDragState() const;
  void OnUpdate() override;

 private:
  static constexpr float MousePosOffsetY = 200;
  bool IsNearModel() const;

  engine::Vector3 offset{0};
  float sensitivity = 5;    // degrees per 10 pixels
  float maxDistance = 300;  // pixels between finger and model
  bool isDragging = false;

  BOOST_DESCRIBE_CLASS(DragRotate3D, (Component), (curCamera, CanRotate), (),
                       (offset, sensitivity, maxDistance))
};

}  // namespace racer::roster
