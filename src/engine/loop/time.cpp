/*
 * Provides the process's real clocks and a manual clock that can replace them. The manual values
 * are atomic, because other threads may read the time while it is switched or advanced.
 */
#include "engine/loop/time.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace racer::engine {
namespace {

double Read(clockid_t clock) {
  timespec t;
  clock_gettime(clock, &t);
  return static_cast<double>(t.tv_sec) + static_cast<double>(t.tv_nsec) * 1e-9;
}

// Uses CLOCK_BOOTTIME, because it also counts the time during which the machine was asleep.
double BootSeconds() { return Read(CLOCK_BOOTTIME); }
// Read during static initialization, so SinceStart counts from about the launch of the process.
const double processStart = BootSeconds();

std::atomic<bool> isManual = false;
std::atomic<double> manualSeconds = 0;
std::atomic<std::int64_t> manualUtcStart = 0;

}  // namespace

double Time::SinceStart() { return isManual ? manualSeconds.load() : BootSeconds() - processStart; }

double Time::Worked() { return Read(CLOCK_THREAD_CPUTIME_ID); }

std::int64_t Time::UtcMilliseconds() {
  // A start of 5000 and 1.5 manual seconds give 6500.
  if (isManual) return manualUtcStart + static_cast<std::int64_t>(manualSeconds * 1000);
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

void Time::UseManualClock(std::int64_t utcMilliseconds) {
  manualUtcStart = utcMilliseconds;
  manualSeconds = 0;
  // Set last, so that a thread that sees the manual clock also sees its new start values.
  isManual = true;
}

void Time::AdvanceManualClock(double seconds) { manualSeconds = manualSeconds + seconds; }
void Time::UseRealClock() { isManual = false; }
bool Time::HasManualClock() { return isManual; }

}  // namespace racer::engine
