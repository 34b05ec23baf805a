/*
 * Adds pull-to-refresh events to the dragging of a scroll view.
 */
#include "ui/widgets/scroll_rect_refresh.h"

namespace racer::ui {

RACER_COMPONENT(ScrollRectRefresh);

void ScrollRectRefresh::OnDrag(engine::PointerEvent& event) {
  ScrollView::OnDrag(event);
  const float pull = GetOvershoot().y;
  // With a pullDistance of 100, a pull of 40 raises 0.4.
  if (pull > 0 && pull <= pullDistance) {
    FadeCallback.Raise(pull / pullDistance);
  } else {
    DisplayCallback.Raise(pull > 0);
  }
}

void ScrollRectRefresh::OnEndDrag(engine::PointerEvent& event) {
  // Read before the base class ends the drag, so it reflects the moment of release.
  const bool asksForMore = GetPulledEnd() < 0;
  ScrollView::OnEndDrag(event);
  FadeCallback.Raise(0);
  DisplayCallback.Raise(false);
  if (asksForMore) RefreshCallback.Raise();
}

}  // namespace racer::ui
