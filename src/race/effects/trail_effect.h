#pragma once

#include "race/effects/base_effect.h"

namespace racer::race {

// A trail behind a moving object. It can stay in the air for a while after its end.
class TrailEffect : public BaseEffect {
 public:
  bool delayRecycle = false;
  float delayDuration = 0;  // how long the trail stays, in seconds

  void Recycle() override;
  void RecycleImmediately() override { engine::Destroy(&GetObject()); }

 private:
  bool isEnding = false;

  BOOST_DESCRIBE_CLASS(TrailEffect, (BaseEffect), (delayRecycle, delayDuration), (), ())
};

}  // namespace racer::race
