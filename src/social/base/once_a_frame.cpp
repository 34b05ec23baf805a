/*
 * Merges repeated requests: isAsked stays set from the first Ask until Act, so only one task waits
 * at a time.
 */
#include "social/base/once_a_frame.h"

#include "engine/base/delegate.h"
#include "engine/task/waits.h"

namespace racer::social {

namespace {

engine::Task<> CallAfterFrame(engine::Delegate<void()> action) {
  co_await engine::EndOfFrame();
  action();
}

}  // namespace

void OnceAFrame::Ask() {
  if (!std::exchange(isAsked, true)) {
    engine::StartTask(CallAfterFrame(engine::Bind<&OnceAFrame::Act>(this)));
  }
}

void OnceAFrame::Act() {
  // Reset before the action, so a request made inside it is not lost.
  isAsked = false;
  action();
}

}  // namespace racer::social
