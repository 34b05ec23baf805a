#include "core/events/auto_refresh.h"

#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/task/waits.h"

namespace racer::core {

namespace {

engine::Task<> ShowLater(engine::Delegate<bool()> isDue, engine::Delegate<void()> show) {
  co_await engine::EndOfFrame();
  // Waits while the screen is hidden or the player is touching it. A hidden screen is redrawn as
  // soon as it is shown again, so the player never sees the old state.
  co_await engine::Until([isDue] { return !isDue || isDue(); });
  show();
}

}  // namespace

void AutoRefresh::Begin(engine::Component& component, std::function<void()> action) {
  screen = &component;
  show = std::move(action);
  FollowOne<EventStateReceived>();
  FollowOne<EventChangeLang>();
}

void AutoRefresh::Ask() {
  if (std::exchange(isAsked, true)) return;
  engine::StartTask(
      ShowLater(engine::Bind<&AutoRefresh::MayShow>(this), engine::Bind<&AutoRefresh::Show>(this)));
}

bool AutoRefresh::MayShow() const {
  return !screen ||
         (screen->IsActiveAndEnabled() && !engine::Input::IsHeld() && !(isBusy && isBusy()));
}

void AutoRefresh::Show() {
  isAsked = false;
  if (screen) show();
}

}  // namespace racer::core
