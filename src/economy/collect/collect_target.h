#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/math/math.h"

namespace racer::economy {

// A counter on the screen to which reward icons fly.
class ICollectUIUpdater {
 public:
  virtual ~ICollectUIUpdater() = default;
  virtual engine::Vector3 GetPosition() const = 0;

  // Shows an earlier balance to count up from.
  virtual void SetUpdateOriginValue(std::int64_t) {}
  // Reads the balance to count to.
  virtual void UpdateTarget() {}
  // Counts to the balance that UpdateTarget() has read.
  virtual void UpdateUI(std::function<void()> onComplete) {
    if (onComplete) onComplete();
  }
  // Shows the current balance without counting.
  virtual void ForceSyncUI() {}
  // Called when an icon lands.
  virtual void ResponseCollection() {}
  // Counts to the current balance, which may have changed while the icons were flying.
  void Reduce(std::function<void()> onComplete) {
    UpdateTarget();
    UpdateUI(std::move(onComplete));
  }

  bool Activated = false;                      // may receive icons
  std::optional<engine::Vector3> FlyPosition;  // where icons land; default: GetPosition()
};

}  // namespace racer::economy
