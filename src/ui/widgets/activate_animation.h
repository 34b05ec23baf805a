#pragma once

#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"

namespace racer::ui {

// Makes an element hop from time to time while it is shown. Draws attention to rewards that can be
// claimed.
class ActivateAnimation : public engine::Component {
 public:
  engine::Ref<engine::RectTransform> canClaimObj;

  void OnCreated() override { buyTransOriginPos = canClaimObj->GetAnchoredPosition().y; }
  void OnEnabled() override;
  void OnDisabled() override { claimLoopSeq.Kill(); }

 private:
  float buyTransOriginPos = 0;
  engine::Tween claimLoopSeq;

  BOOST_DESCRIBE_CLASS(ActivateAnimation, (engine::Component), (canClaimObj), (), ())
};

}  // namespace racer::ui
