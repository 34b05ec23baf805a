/*
 * Watches the list each frame and starts the entrance once after each time the list was empty.
 */
#include "ui/widgets/list_entrance.h"

namespace racer::ui {

using engine::Tween;

RACER_COMPONENT(ListEntrance);

void ListEntrance::OnLateUpdate() {
  constexpr float FirstScale = 0.6f, GrowTime = 0.22f, Interval = 0.03f;
  if (!list) list = GetComponentInParent<engine::ListView>();
  if (!list || list->GetCount() == 0) {
    isWaiting = true;
    return;
  }
  // The list can have a count before it has rows. Waiting goes on until there are rows to animate.
  if (!isWaiting || list->GetRows().empty()) return;
  isWaiting = false;
  float delay = 0;
  for (const engine::ListView::Row& row : list->GetRows()) {
    row.object->GetTransform().SetLocalScale(FirstScale);
    Tween::Scale(*row.object, 1, GrowTime).SetEase(engine::Ease::OutBack).SetDelay(delay);
    delay += Interval;
  }
}

}  // namespace racer::ui
