/*
 * Shrinks the image and the text to nothing and returns the tweens that grow them, the text's
 * starting 0.1 later.
 */
#include "ui/widgets/introduction_item.h"

namespace racer::ui {

using engine::Ease;
using engine::Tween;

RACER_COMPONENT(IntroductionItem);

std::vector<Tween> IntroductionItem::ShowAnim(float time) {
  icon->SetLocalScale(0);
  text->SetLocalScale(0);
  return {Tween::Scale(*icon, 1, time).SetEase(Ease::OutBack, 1.3f),
          Tween::Scale(*text, 1, time).SetEase(Ease::OutBack).SetDelay(0.1f)};
}

}  // namespace racer::ui
