/*
 * Signals the pull past the list's end while dragging and requests more on release.
 */
#include "ui/controls/scroll_rect_refresh.h"

namespace racer::ui {

RACER_COMPONENT(ScrollRectRefresh);

void ScrollRectRefresh::OnDrag(engine::PointerEvent& event) {
  ScrollView::OnDrag(event);
  const float pull = GetOvershoot().y;
  if (pull > f) {
    shouldRefresh = true;
    DisplayCallback.Raise(true);
  } else if (pull > 0) {
    // A pull of 75 reports 0.5. The flag stays as it was, so easing back from beyond f still
    // refreshes.
    FadeCallback.Raise(pull / f);
  } else {
    shouldRefresh = false;
    DisplayCallback.Raise(false);
  }
}

void ScrollRectRefresh::OnEndDrag(engine::PointerEvent& event) {
  ScrollView::OnEndDrag(event);
  FadeCallback.Raise(0);
  DisplayCallback.Raise(false);
  if (std::exchange(shouldRefresh, false)) RefreshCallback.Raise();
}

}  // namespace racer::ui
