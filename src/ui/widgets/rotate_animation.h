#pragma once

#include "engine/scene/transform.h"

namespace racer::ui {

enum class RotateType { None, Up };
BOOST_DESCRIBE_ENUM(RotateType, None, Up)

// Rotates its object continuously, in real time, around its forward or up axis.
class RotateAnimation : public engine::Component {
 public:
  float speed = -75;  // degrees per second
  RotateType rotateType = RotateType::None;

  void StopAnim() { isCancled = true; }
  // Continues from the angle that it would have reached without the stop.
  void StartAnim() { isCancled = false; }

  void OnFirstFrame() override;
  void OnUpdate() override;

 private:
  double lastTime = 0;
  bool isCancled = false;
  engine::Vector3 pos{0};  // the axis

  BOOST_DESCRIBE_CLASS(RotateAnimation, (engine::Component), (speed, rotateType), (), ())
};

}  // namespace racer::ui
