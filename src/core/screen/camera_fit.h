#pragma once

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::core {

// Components that adapt a camera's view to the shape of the screen or window.

// Makes an orthographic camera show the same width on all screens: the width that it shows on a
// 9:16 screen if its orthographicSize is 9.6.
class ResizeCamera : public engine::Component {
 public:
  float minSize = -1;  // of the orthographicSize; -1: no minimum

  void OnCreated() override;

 private:
  void Fit();
  BOOST_DESCRIBE_CLASS(ResizeCamera, (Component), (minSize), (), ())
};

// Makes a perspective camera show at least the width and height that its field of view was designed
// for. Overwrites the camera's fieldOfView in each frame.
class VertMinusCameraFov : public engine::Component {
 public:
  static constexpr int executionOrder = -1000;  // before components that use the camera's view

  float designTimeVerticalFieldOfView = 60;

  // Adapts a vertical field of view, in degrees, to the current screen.
  static float AdjustFieldOfView(float vfov);
  // Animates the designed field of view.
  engine::Tween Zoom(float vfov, float seconds);
  void OnFirstFrame() override { Fit(); }
  void OnLateUpdate() override { Fit(); }

 private:
  void Fit();
  BOOST_DESCRIBE_CLASS(VertMinusCameraFov, (Component), (designTimeVerticalFieldOfView), (), ())
};

}  // namespace racer::core
