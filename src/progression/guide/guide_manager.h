#pragma once

#include <functional>

#include "core/services/manager.h"
#include "net/config/player_records.h"

namespace racer::progression {

// Leads a new player through the game, one guide for each thing to learn. Reached with
// Context::Services<GuideManager>(); without one nobody is led.
class GuideManager : public core::Manager {
 public:
  virtual bool IsFinished(net::GuidePipelineType type) const = 0;
  // Whether the guide may begin now.
  virtual bool IsConditionMet(net::GuidePipelineType type, int step) const = 0;
  // Shows the step, unless another guide is under way or the step does not follow the last one. The
  // action runs when the player has done what the step asks.
  virtual bool Trigger(net::GuidePipelineType type, int step,
                       std::function<void()> complete = nullptr) = 0;
};

}  // namespace racer::progression
