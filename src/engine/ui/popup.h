#pragma once

namespace racer::engine {

class Canvas;

// A menu, a list of options or an explanation that can be open over a screen. Components implement
// it, so that the back key closes them before their screen.
class Popup {
 public:
  virtual ~Popup() = default;
  virtual bool IsPopupOpen() const = 0;
  virtual void ClosePopup() = 0;

  // Closes the uppermost open popup, except below the canvas `lowest`. Returns false if there is
  // none.
  static bool CloseTop(const Canvas* lowest = nullptr);
};

}  // namespace racer::engine
