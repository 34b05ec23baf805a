/*
 * Keeps pending actions sorted by due time and runs those whose time has come.
 */
#include "server/timers.h"

#include "engine/base/failure.h"
#include "engine/loop/time.h"

namespace racer::server {

std::int64_t Timers::Now() { return engine::Time::UtcMilliseconds() / 1000; }

void Timers::After(double seconds, Action action) {
  actions.emplace(engine::Time::SinceStart() + seconds, std::move(action));
}

void Timers::Every(double seconds, Action action) {
  After(seconds, [this, seconds, action] {
    // Set again before the action runs, so that an exception from it cannot end the repetition.
    Every(seconds, action);
    action();
  });
}

void Timers::Advance() {
  const double now = engine::Time::SinceStart();
  while (!actions.empty() && actions.begin()->first <= now) {
    // Taken out first, because the action may add timers.
    const Action action = std::move(actions.begin()->second);
    actions.erase(actions.begin());
    engine::Guard("the local server's timer", action);
  }
}

}  // namespace racer::server
