#pragma once

namespace racer::ui {

// What a feature has in the lobby: a way in, a hint, an offer. Any active component below the lobby
// that implements it is found there by itself.
class HomeLayoutBase {
 public:
  virtual ~HomeLayoutBase() = default;
  virtual void Setup() {}    // once
  virtual void Refresh() {}  // each time that the lobby is shown
};

}  // namespace racer::ui
