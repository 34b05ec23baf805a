/*
 * Searches the canvases, and the popups within each, from last to first, and closes the first open
 * one it meets, so one call closes at most one popup.
 */
#include "engine/ui/popup.h"

#include <algorithm>
#include <functional>

#include "engine/ui/canvas.h"

namespace racer::engine {

bool Popup::CloseTop(const Canvas* lowest) {
  const std::vector<Canvas*>& canvases = Canvas::GetAll();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
    const std::vector<Popup*> popups = (*canvas)->GetComponentsInChildren<Popup>();
    const auto open =
        std::find_if(popups.rbegin(), popups.rend(), std::mem_fn(&Popup::IsPopupOpen));
    if (open != popups.rend()) {
      (*open)->ClosePopup();
      return true;
    }
    // Tested after the search, so popups on `lowest` itself still close.
    if (*canvas == lowest) return false;
  }
  return false;
}

}  // namespace racer::engine
