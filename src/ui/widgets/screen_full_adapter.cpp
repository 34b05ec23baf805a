/*
 * Compares the image's width with the root canvas on the first frame and after each screen change.
 */
#include "ui/widgets/screen_full_adapter.h"

#include "engine/ui/canvas.h"
#include "engine/ui/screen_change.h"

namespace racer::ui {

RACER_COMPONENT(ScreenFullAdapter);

void ScreenFullAdapter::OnFirstFrame() {
  designed = GetRect().GetLocalScale();
  engine::ScreenChange() += engine::Bind<&ScreenFullAdapter::Fit>(this);
  Fit();
}

void ScreenFullAdapter::Fit() {
  const engine::Canvas* canvas = GetComponentInParent<engine::Canvas>();
  if (!canvas) return;
  const float own = GetRect().GetWidth(), whole = canvas->GetRootCanvas().GetRect().GetWidth();
  // Starts from the designed scale, so repeated calls do not add up. Widths 1000 and 1500 give a
  // factor of 1.5.
  GetRect().SetLocalScale(designed * (own > 0 ? std::max(whole / own, 1.0f) : 1.0f));
}

}  // namespace racer::ui
