#pragma once

#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::progression {

// A hand that taps repeatedly.
class HandClickAnim : public engine::Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Ref<engine::Transform> handRectTransform;
  float clickDownDistance = -10;
  float clickDuration = 0.1f;  // seconds to move down, and to move up again
  float rotationAmount = -15;  // degrees
  float scaleAmount = 0.9f;
  engine::Tween clickSequence;

  BOOST_DESCRIBE_CLASS(HandClickAnim, (Component), (), (),
                       (handRectTransform, clickDownDistance, clickDuration, rotationAmount,
                        scaleAmount))
};

}  // namespace racer::progression
