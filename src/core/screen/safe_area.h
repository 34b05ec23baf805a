#pragma once

#include "engine/scene/scene_object.h"

namespace racer::core {

// Keeps a full-screen rectangle clear of notches and cameras, whatever the screen's shape.
class AdjustSafeArea : public engine::Component {
 public:
  bool autoAdjust = true;  // adjusts on creation; otherwise call MakeAdjust
  bool ignoreTopAdjust = false, ignoreBottomAdjust = false;

  // Returns how many pixels are covered at the top of a tall screen that reports no notch, or a
  // negative number if that is unknown.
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
