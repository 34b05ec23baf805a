#pragma once

#include "engine/render/camera.h"

namespace racer::core {

// Knows the camera that draws the interface. It stands in the first scene.
class UICamera : public engine::Component {
 public:
  static inline engine::Ref<UICamera> Current;  // the last one created
  engine::Ref<engine::Camera> UiCam;

  // The first camera whose name begins with "uicam", in whatever case; null when there is none.
  static engine::Camera* GetUICamera();

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(UICamera, (Component), (), (), ())
};

}  // namespace racer::core
