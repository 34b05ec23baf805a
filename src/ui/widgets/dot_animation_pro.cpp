/*
 * Plays an entrance by putting the element at its start and tweening it to its end, either in
 * position or in scale.
 */
#include "ui/widgets/dot_animation_pro.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(DotAnimationPro);

namespace {

constexpr float Fps = 30;
// The directions from the final position to the start of each movement.
constexpr Vector2 InverseOffsets[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};

}  // namespace

void DotAnimationPro::ShowAnim() {
  // Must come before the position is read. Killing a running slide puts the element at its end, so
  // a restart does not take a point halfway as the final place.
  animSequence.Kill();
  RectTransform& rect = GetRect();
  const float time = animFps / Fps;
  if (animationType == AnimationType::Move) {
    const Vector2 place = rect.GetAnchoredPosition();
    // Moving up with an offset of 50 starts 50 units below the final place.
    rect.SetAnchoredPosition(place + InverseOffsets[static_cast<int>(moveType)] * startLocalOffset);
    animSequence = Tween::AnchoredMove(rect, place, time).OnKill([&rect, place] {
      rect.SetAnchoredPosition(place);
    });
  } else {
    rect.SetLocalScale(startScale);
    animSequence = Tween::Scale(rect, endScale, time).OnKill([&rect, scale = endScale] {
      rect.SetLocalScale(scale);
    });
  }
  animSequence.SetEase(animEase);
}

}  // namespace racer::ui
