#pragma once

#include "engine/render/camera.h"

namespace racer::core {

// Gives access to the camera that draws the interface. Part of the first scene.
class UICamera : public engine::Component {
 public:
  static inline engine::Ref<UICamera> Current;  // the UICamera that was created last
  engine::Ref<engine::Camera> UiCam;

  // Returns the first camera whose name begins with "uicam", ignoring case, or null.
  static engine::Camera* GetUICamera();

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(UICamera, (Component), (), (), ())
};

}  // namespace racer::core
