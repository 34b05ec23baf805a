#pragma once

#include <cstdint>
#include <functional>

#include "engine/math/math.h"

namespace racer::economy {

// Where the icons of gains land: a counter on the screen.
class ICollectUIUpdater {
 public:
  virtual ~ICollectUIUpdater() = default;
  virtual engine::Vector3 GetPosition() const = 0;

  // Shows an earlier balance, from which it will count up.
  virtual void SetUpdateOriginValue(std::int64_t) {}
  // Reads the balance that it will count to.
  virtual void UpdateTarget() {}
  // Counts to that balance.
  virtual void UpdateUI(std::function<void()> onComplete) {
    if (onComplete) onComplete();
  }
  // Shows the balance at once.
  virtual void ForceSyncUI() {}
  // An icon has landed.
  virtual void ResponseCollection() {}
  // Counts to the balance as it is now: something may have been spent while icons flew.
  void Reduce(std::function<void()> onComplete) {
    UpdateTarget();
    UpdateUI(std::move(onComplete));
  }

  bool Activated = false;  // may receive icons
};

}  // namespace racer::economy
