#pragma once

#include <algorithm>
#include <utility>

namespace racer::race {

// Tells whether the athlete must recover before the whistle works again. Servers do not send how
// much stamina the whistle needs, so this starts with a usual value and learns the real one.
class WhistleBreath {
 public:
  // Called when the player follows another athlete, and after a reconnect. The stamina in the next
  // frame is then not compared with the last one.
  void Restart() {
    ignoredFrames = 0;
    isFirstFrame = true;
  }

  // Called for each frame. `newStamina` is a share of the maximum.
  void Update(float newStamina, bool isFalling, bool isHeld) {
    if (std::exchange(isFirstFrame, false)) {
      isWorking = isFalling;
      stamina = newStamina;
      return;
    }
    const bool worksNow = isFalling || newStamina < stamina;
    if (worksNow && !isWorking && isHeld && (stamina < needed || IsIgnored())) needed = stamina;
    // Counts only frames in which stamina rises, because it stands still if the connection is slow.
    if (!isHeld || worksNow) {
      ignoredFrames = 0;
    } else if (newStamina > stamina) {
      ++ignoredFrames;
    }
    isWorking = worksNow;
    stamina = newStamina;
  }

  bool IsWorking() const { return isWorking; }
  bool IsRecovering() const { return !isWorking && (stamina < needed || IsIgnored()); }
  // The share of the recovery that is left.
  float GetRest() const { return IsRecovering() ? std::max(1 - stamina / needed, 0.0f) : 0; }

 private:
  // Whether the whistle has no effect although it is held. Waits ten frames, because the server's
  // answer takes a moment.
  bool IsIgnored() const { return ignoredFrames > 10; }

  float needed = 0.3f, stamina = 1;
  int ignoredFrames = 0;  // in which the whistle was held without effect
  bool isWorking = false, isFirstFrame = true;
};

}  // namespace racer::race
