#pragma once

namespace racer::ui {

// An element that a feature adds to the lobby: an entrance, a hint or an offer. The lobby finds all
// active components below it that implement this class.
class HomeLayoutBase {
 public:
  virtual ~HomeLayoutBase() = default;
  virtual void Setup() {}    // called once
  virtual void Refresh() {}  // called whenever the lobby is shown
};

}  // namespace racer::ui
