#pragma once

#include <functional>

#include "core/events/event_bus.h"
#include "core/events/event_change_lang.h"
#include "core/events/launch_events.h"
#include "engine/base/object.h"

namespace racer::engine {
class Component;
}

namespace racer::core {

// Redraws an open screen when its data changes. The screen names the events that it depends on and
// the method that draws it. The method runs once after a frame with changes, however many there
// were. It also runs when the server has resent the player's state and when the language has
// changed. It waits until the player touches nothing and the screen is visible.
//
//   void Show() override {
//     Dialog::Show();
//     ShowAll();
//     refresh.Follow<EventBalanceChanged, EventNextDay>(*this, [this] { ShowAll(); });
//     refresh.Follow(groups.listener.OnGroupInfoChanged);
//   }
//
// Redrawing must keep open menus and what the player has typed or selected, as long as the things
// they refer to still exist.
class AutoRefresh : public engine::Tracked {
 public:
  template <class... Changes>
  void Follow(engine::Component& screen, std::function<void()> show) {
    Begin(screen, std::move(show));
    (FollowOne<Changes>(), ...);
  }
  // Delays the redrawing while the condition holds, for example while the screen itself animates a
  // change.
  void WaitWhile(std::function<bool()> condition) { isBusy = std::move(condition); }
  // Adds one more event. Call the other Follow first.
  template <class... Args>
  void Follow(engine::Event<Args...>& change) {
    change += engine::Bind<&AutoRefresh::OnChange<Args...>>(this);
  }

 private:
  template <class Change>
  void FollowOne() {
    Bus().Subscribe<Change>(engine::Bind<&AutoRefresh::OnChange<const Change&>>(this));
  }
  template <class... Args>
  void OnChange(Args...) {
    Ask();
  }
  void Begin(engine::Component& screen, std::function<void()> show);
  void Ask();
  bool MayShow() const;
  void Show();

  engine::Ref<engine::Component> screen;
  std::function<void()> show;
  std::function<bool()> isBusy;
  bool isAsked = false;
};

}  // namespace racer::core
