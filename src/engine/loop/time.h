#pragma once

#include <cstdint>

namespace racer::engine {

// The clocks of the running frame. Seconds unless a name says otherwise.
class Time {
 public:
  // Length of this frame, multiplied by the scale. In a fixed step, the length of the step.
  static float Delta() { return delta; }
  static float UnscaledDelta() { return unscaledDelta; }
  static constexpr float FixedStep = 0.02f;
  // Time since the last fixed step, as a fraction of a step from 0 to 1. For interpolation between
  // two steps.
  static float FixedFraction() { return fixedFraction; }
  // Total time of all frames, scaled and unscaled.
  static double Now() { return now; }
  static double UnscaledNow() { return unscaledNow; }
  static std::uint64_t FrameCount() { return frame; }

  // 0 stops scaled time and physics.
  static float GetScale() { return scale; }
  static void SetScale(float value) { scale = value < 0 ? 0 : value; }

  // Real seconds since the process started, including sleep. Callable from any thread.
  static double SinceStart();
  // The device's UTC clock in milliseconds since 1970. Callable from any thread.
  static std::int64_t UtcMilliseconds();
  // CPU time of this thread in seconds, for work that is spread over frames. Unlike real time, it
  // is not affected by other programs.
  static double Worked();
  // From now on, both clocks advance only by AdvanceManualClock. For tests and screenshots.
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
