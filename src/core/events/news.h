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

// Keeps an open screen true. It names what it shows once, with the method that draws it; that runs
// after the frame in which something of it has changed, once, however much it was. It also runs
// when the server has told its state anew, and in another language. It never disturbs the player:
// it waits until no finger is held, and until the screen can be seen.
//
//   void Show() override {
//     Dialog::Show();
//     ShowAll();
//     news.Follow<EventBalance, EventNextDay>(*this, [this] { ShowAll(); });
//     news.Follow(groups.listener.OnGroupInfoChanged);
//   }
//
// Menus that stand open, and what the player has typed or chosen, are his: leave them as they are
// while what they are about is still there.
class News : public engine::Tracked {
 public:
  template <class... Changes>
  void Follow(engine::Component& screen, std::function<void()> show) {
    Begin(screen, std::move(show));
    (FollowOne<Changes>(), ...);
  }
  // It also waits while this holds, such as while the screen itself is showing what has changed.
  void WaitWhile(std::function<bool()> condition) { isBusy = std::move(condition); }
  // One more, after the first call.
  template <class... Args>
  void Follow(engine::Event<Args...>& change) {
    change += engine::Bind<&News::OnChange<Args...>>(this);
  }

 private:
  template <class Change>
  void FollowOne() {
    Bus().Subscribe<Change>(engine::Bind<&News::OnChange<const Change&>>(this));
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
