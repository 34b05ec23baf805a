#pragma once

#include <cstdint>

namespace racer::engine {

// The clocks of the running frame. Seconds unless a name says otherwise.
class Time {
 public:
  // Length of this frame, times the scale; inside fixed steps the length of the step.
  static float Delta() { return delta; }
  static float UnscaledDelta() { return unscaledDelta; }
  static constexpr float FixedStep = 0.02f;
  // How much of a fixed step has passed since the last one, 0 to 1; for pictures between two steps.
  static float FixedFraction() { return fixedFraction; }
  // Sum of all scaled frames, and of all real ones.
  static double Now() { return now; }
  static double UnscaledNow() { return unscaledNow; }
  static std::uint64_t FrameCount() { return frame; }

  // 0 stops scaled time and physics.
  static float GetScale() { return scale; }
  static void SetScale(float value) { scale = value < 0 ? 0 : value; }

  // Real seconds since the process started, suspended time included; for any thread.
  static double SinceStart();
  // The device's UTC clock in milliseconds since 1970; for any thread.
  static std::int64_t UtcMilliseconds();
  // Seconds that this thread has worked. What spreads its work over frames goes by it: other
  // programs on the machine don't count.
  static double Worked();
  // From now on both clocks move only by AdvanceManualClock; for tests.
  static void UseManualClock(std::int64_t utcMilliseconds);
  static void AdvanceManualClock(double seconds);
  static void UseRealClock();
  static bool HasManualClock();

 private:
  friend class Engine;
  static inline float delta = 0, unscaledDelta = 0, scale = 1, fixedFraction = 0;
  static inline double now = 0, unscaledNow = 0;
  static inline std::uint64_t frame = 0;
};

}  // namespace racer::engine
