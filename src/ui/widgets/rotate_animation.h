#pragma once

#include "engine/scene/transform.h"

namespace racer::ui {

enum class RotateType { None, Up };
BOOST_DESCRIBE_ENUM(RotateType, None, Up)

// Turns its object for ever, in real time: about the forward axis, or about the one that points up.
class RotateAnimation : public engine::Component {
 public:
  float speed = -75;  // degrees a second
  RotateType rotateType = RotateType::None;

  void StopAnim() { isCancled = true; }
  // Goes on as if it had never stopped.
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
