#pragma once

#include "engine/render/camera.h"

namespace racer::ui {

// Shows an image behind everything that a camera sees. It fills the view's height on wide screens,
// otherwise its width. The component must be on a canvas.
class PlaneBgDisplay : public engine::Component {
 public:
  engine::Ref<engine::Transform> plane;  // a flat mesh of 10 x 10 units
  engine::Ref<engine::Camera> mainCamera;
  engine::Vector2 designedImageSize{1440, 2560};

  void OnFirstFrame() override;

 private:
  void Fit();
  BOOST_DESCRIBE_CLASS(PlaneBgDisplay, (engine::Component), (plane, mainCamera, designedImageSize),
                       (), ())
};

}  // namespace racer::ui
