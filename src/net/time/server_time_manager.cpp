/*
 * Derives the server's time from the last synchronization and the engine's time since start, so
 * that later changes to the device's clock do not move it. Both values are stored together under a
 * mutex, and readers copy the pair before they compute.
 */
#include "net/time/server_time_manager.h"

#include <cmath>
#include <ctime>
#include <limits>
#include <mutex>
#include <stdexcept>

#include "core/kits/time_kit.h"
#include "engine/base/log.h"
#include "engine/data/text_form.h"
#include "engine/loop/time.h"

namespace racer::net {
namespace {

constexpr std::int32_t LastSecond = std::numeric_limits<std::int32_t>::max();

struct Sync {
  std::int64_t timestamp = 0;
  double realtime = 0;
};
std::mutex mutex;
Sync lastSync;

Sync GetSync() {
  const std::lock_guard lock(mutex);
  return lastSync;
}

}  // namespace

void ServerTimeManager::OnTimestampSynced(std::int64_t time) {
  if (time > LastSecond) {
    engine::LogError("the server's time is out of range");
    return;
  }
  {
    const std::lock_guard lock(mutex);
    // Storing the start time one second early puts the result one second ahead: 1000 received at
    // 50 s is stored with 49, so at 60 s the result is 60 + 1000 - 49 = 1011.
    lastSync = {time, engine::Time::SinceStart() - 1};
  }
  core::TimeKit::SetupServerTimeGetter(&ServerTimeManager::GetServerTimestamp);
}

void ServerTimeManager::OnTimestampSynced(const std::string& time) {
  std::int64_t seconds = 0;
  if (!time.empty() && !engine::ParseText(time, seconds)) {
    throw std::invalid_argument("the server's time is not an integer");
  }
  OnTimestampSynced(seconds);
}

std::int32_t ServerTimeManager::GetServerTimestamp() {
  const Sync sync = GetSync();
  if (sync.timestamp <= 0) return core::TimeKit::GetCurrentUnixTimeStamp();
  const double now =
      engine::Time::SinceStart() + static_cast<double>(sync.timestamp) - sync.realtime;
  const double seconds = std::nearbyint(now);  // half a second is rounded to the even second
  // The time can pass the limit long after a valid synchronization, and the cast below would then
  // be undefined.
  if (seconds > LastSecond) throw std::overflow_error("the server's time is out of range");
  return static_cast<std::int32_t>(seconds);
}

std::chrono::local_seconds ServerTimeManager::GetServerTime() {
  using namespace std::chrono;
  const std::time_t seconds = GetServerTimestamp();
  if (GetSync().timestamp > 0) return local_seconds(9h + std::chrono::seconds(seconds));
  std::tm local{};
  localtime_r(&seconds, &local);
  // timegm reads the local fields as UTC, so 02:00 in the device's time zone stays 02:00 in the
  // result.
  return local_seconds(std::chrono::seconds(timegm(&local)));
}

}  // namespace racer::net
