/*
 * Merges many changes into one redraw. Ask starts a single waiting task, MayShow tells it when to
 * go on, and Show draws and allows the next request.
 */
#include "core/events/news.h"

#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/task/waits.h"

namespace racer::core {

namespace {

engine::Task<> ShowLater(engine::Delegate<bool()> isDue, engine::Delegate<void()> show) {
  co_await engine::EndOfFrame();
  // A hidden screen that is shown again gets redrawn before it is rendered.
  co_await engine::Until([isDue] { return !isDue || isDue(); });
  show();
}

}  // namespace

void News::Begin(engine::Component& component, std::function<void()> action) {
  screen = &component;
  show = std::move(action);
  FollowOne<EventStateTold>();
  FollowOne<EventChangeLang>();
}

void News::Ask() {
  if (std::exchange(isAsked, true)) return;
  engine::StartTask(ShowLater(engine::Bind<&News::MayShow>(this), engine::Bind<&News::Show>(this)));
}

bool News::MayShow() const {
  // A destroyed screen counts as due, so that the task ends instead of waiting forever. Show then
  // skips the drawing.
  return !screen ||
         (screen->IsActiveAndEnabled() && !engine::Input::IsHeld() && !(isBusy && isBusy()));
}

void News::Show() {
  // Cleared before drawing, so that a change during show() asks for another redraw.
  isAsked = false;
  if (screen) show();
}

}  // namespace racer::core
