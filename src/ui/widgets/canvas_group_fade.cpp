/*
 * Fades a canvas group to full or zero alpha and switches its touch blocking along with it.
 */
#include "ui/widgets/canvas_group_fade.h"

namespace racer::ui {

using namespace engine;

Tween SetCanvasGroupActiveAnim(CanvasGroup& canvasGroup, bool active, float time, Ease ease,
                               std::function<void()> onCompleteAction) {
  // A fade-out lets touches through from its start, a fade-in blocks them only at its end.
  if (!active) canvasGroup.blocksTouches = false;
  return Tween::Fade(canvasGroup, active ? 1 : 0, time)
      .SetEase(ease)
      .OnComplete([active, group = Ref(&canvasGroup), done = std::move(onCompleteAction)] {
        if (active) group->blocksTouches = true;
        if (done) done();
      });
}

}  // namespace racer::ui
