#pragma once

#include <optional>

#include "core/services/manager.h"

namespace racer::modes {

// The time trials. Reached with Context::Services<TimingRaceManager>().
class TimingRaceManager : public core::Manager {
 public:
  // How many stars the player has claimed in the trial that he is running; nothing when it gives
  // none.
  virtual std::optional<int> GetClaimCount() const = 0;
};

}  // namespace racer::modes
