#pragma once

#include "athletes/capture/capture_by_fixed.h"
#include "athletes/capture/capture_by_random.h"
#include "engine/base/delegate.h"

namespace racer::athletes {

// What the machines have given. Views listen while they exist.
struct CaptureListener {
  engine::Event<const CapturePoolData&> OnCaptureFixedPoolReset;
  engine::Event<bool> OnCaptureFixedCostComplete;
  engine::Event<const roster::AthleteInfo*> OnCaptureFixedComplete;  // null: nothing was caught
  // With an athlete first, if there is one.
  engine::Event<const std::vector<core::RewardData>&> OnCaptureRandomComplete;
};

// The ways to new athletes. Reached with Context::Services<AthleteCapture>().
class AthleteCapture : public core::Manager {
 public:
  CaptureListener Listener;
  athletes::CaptureByFixed CaptureByFixed;
  athletes::CaptureByRandom CaptureByRandom{*this};

  void Init() override { CaptureByRandom.Init(); }
  void Dispose() override { CaptureByRandom.Dispose(); }
};

}  // namespace racer::athletes
