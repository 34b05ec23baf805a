#pragma once

#include "athletes/capture/capture_by_fixed.h"
#include "athletes/capture/capture_by_random.h"
#include "engine/base/delegate.h"

namespace racer::athletes {

// Results from the machines. Views listen while they exist.
struct CaptureListener {
  engine::Event<const CapturePoolData&> OnCaptureFixedPoolReset;
  engine::Event<bool> OnCaptureFixedCostComplete;
  engine::Event<const roster::AthleteInfo*> OnCaptureFixedComplete;  // null: nothing was caught
  // If there is an athlete among the rewards, it comes first.
  engine::Event<const std::vector<core::RewardData>&> OnCaptureRandomComplete;
};

// The ways to get new athletes. Available as Context::Services<AthleteCapture>().
class AthleteCapture : public core::Manager {
 public:
  CaptureListener Listener;
  athletes::CaptureByFixed CaptureByFixed;
  athletes::CaptureByRandom CaptureByRandom{*this};

  void Init() override { CaptureByRandom.Init(); }
  void Dispose() override { CaptureByRandom.Dispose(); }
};

}  // namespace racer::athletes
