#pragma once

#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::athletes {

// An arrow that bounces while it is shown.
class UpgradeArrowAnim : public engine::Component {
 public:
  void SetAnim(bool isShown);

  void OnCreated() override { upBasePos = GetTransform().GetLocalPosition(); }
  void OnDestroyed() override { upTween.Kill(); }

 private:
  engine::Vector3 upBasePos{0};
  engine::Tween upTween;

  BOOST_DESCRIBE_CLASS(UpgradeArrowAnim, (Component), (SetAnim), (), ())
};

}  // namespace racer::athletes
