#pragma once

#include "engine/scene/scene_object.h"

namespace racer::core {

// Cameras that show the same width of the scene on every phone. Each acts once.

// On an orthographic camera: what a 9:16 screen shows at a size of 9.6.
class ResizeCamera : public engine::Component {
 public:
  float minSize = -1;  // none

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(ResizeCamera, (Component), (minSize), (), ())
};

// On a perspective camera: the view that its field of view gives on the screen it was designed for.
class VertMinusCameraFov : public engine::Component {
 public:
  float designTimeVerticalFieldOfView = 60;

  // In degrees, on this screen.
  static float AdjustFieldOfView(float vfov);
  void OnFirstFrame() override;

 private:
  BOOST_DESCRIBE_CLASS(VertMinusCameraFov, (Component), (designTimeVerticalFieldOfView), (), ())
};

}  // namespace racer::core
