#pragma once

#include "engine/base/object.h"

namespace racer::home {

// The lobby's interface, for all that stands in front of the lobby: it hides it when it appears and
// shows it when it leaves.
//
//   if (const auto home = HomeUI::InsHome()) home->HideUI(true);
class HomeUI {
 public:
  virtual ~HomeUI() = default;
  virtual bool OnShowing() const = 0;
  // Showing it refreshes all of it, and what waits for the player there begins.
  virtual void HideUI(bool hide) = 0;

  // The lobby on the screen; none elsewhere.
  static engine::Ref<HomeUI> InsHome() { return insHome; }

 protected:
  static inline engine::Ref<HomeUI> insHome;
};

}  // namespace racer::home
