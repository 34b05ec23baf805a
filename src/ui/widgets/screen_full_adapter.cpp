#include "ui/widgets/screen_full_adapter.h"

#include "engine/ui/canvas.h"

namespace racer::ui {

RACER_COMPONENT(ScreenFullAdapter);

void ScreenFullAdapter::OnFirstFrame() {
  const engine::Canvas* canvas = GetComponentInParent<engine::Canvas>();
  if (!canvas) return;
  const float own = GetRect().GetWidth(), whole = canvas->GetRootCanvas().GetRect().GetWidth();
  if (own > 0 && own < whole) GetRect().SetLocalScale(GetRect().GetLocalScale() * (whole / own));
}

}  // namespace racer::ui
