#pragma once

#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::ui {

// A highlight that repeatedly sweeps across an element from the left.
class SwipeLight : public engine::Component {
 public:
  void OnCreated() override { originPos = GetTransform().GetLocalPosition(); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Vector3 originPos{0};
  engine::Tween sequence;

  BOOST_DESCRIBE_CLASS(SwipeLight, (engine::Component), (), (), ())
};

}  // namespace racer::ui
