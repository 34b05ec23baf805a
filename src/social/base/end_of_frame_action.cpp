/*
 * The first Ask starts a task that waits for the end of the frame; further calls do nothing until
 * Act has run.
 */
#include "social/base/end_of_frame_action.h"

#include "engine/base/delegate.h"
#include "engine/task/waits.h"

namespace racer::social {

namespace {

engine::Task<> CallAfterFrame(engine::Delegate<void()> action) {
  co_await engine::EndOfFrame();
  action();
}

}  // namespace

void EndOfFrameAction::Ask() {
  if (!std::exchange(isAsked, true)) {
    engine::StartTask(CallAfterFrame(engine::Bind<&EndOfFrameAction::Act>(this)));
  }
}

void EndOfFrameAction::Act() {
  // Cleared first, so the action itself can ask for another run.
  isAsked = false;
  action();
}

}  // namespace racer::social
