#pragma once

#include "engine/scene/scene_object.h"

namespace racer::core {

// Pulls a full-screen rectangle out from under notches and cameras, and follows the screen's shape
// from then on.
class AdjustSafeArea : public engine::Component {
 public:
  bool autoAdjust = true;  // when it is created; else by a call of MakeAdjust
  bool ignoreTopAdjust = false, ignoreBottomAdjust = false;

  // Tells how many pixels are covered at the top of a tall screen that reports no notch; below 0
  // when it cannot tell.
  static inline float (*GetSafeAreaTopHeight)() = nullptr;

  void MakeAdjust();
  void OnCreated() override {
    if (autoAdjust) MakeAdjust();
  }

 private:
  bool isAdjusted = false;

  BOOST_DESCRIBE_CLASS(AdjustSafeArea, (Component),
                       (autoAdjust, ignoreTopAdjust, ignoreBottomAdjust), (), ())
};

}  // namespace racer::core
