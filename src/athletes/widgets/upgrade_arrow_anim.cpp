/*
 * Shows or hides the arrow, and bounces it with one endless tween that each call replaces.
 */
#include "athletes/widgets/upgrade_arrow_anim.h"

namespace racer::athletes {

RACER_COMPONENT(UpgradeArrowAnim);

void UpgradeArrowAnim::SetAnim(bool isShown) {
  upTween.Kill();
  GetObject().SetActive(isShown);
  if (!isShown) return;
  // A restart in mid-bounce would otherwise begin wherever the last tween stopped.
  GetTransform().SetLocalPosition(upBasePos);
  upTween = engine::Tween::LocalMoveY(*this, upBasePos.y - 8, 0.3f)
                .SetEase(engine::Ease::OutCubic)
                .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
}

}  // namespace racer::athletes
