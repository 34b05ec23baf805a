#pragma once

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::core {

// Cameras that show on each screen what they were designed to show, also when a window changes its
// shape.

// On an orthographic camera: what a 9:16 screen shows at a size of 9.6.
class ResizeCamera : public engine::Component {
 public:
  float minSize = -1;  // none

  void OnCreated() override;

 private:
  void Fit();
  BOOST_DESCRIBE_CLASS(ResizeCamera, (Component), (minSize), (), ())
};

// On a perspective camera: never less, in width or height, than its field of view gives on the
// screen it was designed for. The camera's own field of view follows.
class VertMinusCameraFov : public engine::Component {
 public:
  static constexpr int executionOrder = -1000;  // before all that asks what it sees

  float designTimeVerticalFieldOfView = 60;

  // In degrees, on this screen.
  static float AdjustFieldOfView(float vfov);
  // Comes to have been designed for that one.
  engine::Tween Zoom(float vfov, float seconds);
  void OnFirstFrame() override { Fit(); }
  void OnLateUpdate() override { Fit(); }

 private:
  void Fit();
  BOOST_DESCRIBE_CLASS(VertMinusCameraFov, (Component), (designTimeVerticalFieldOfView), (), ())
};

}  // namespace racer::core
