/*
 * Builds an endless tween that rests for a second and then squashes, lifts and lands the element
 * twice over. Each enabling starts it afresh from the resting position that OnCreated() stored.
 */
#include "ui/widgets/activate_animation.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(ActivateAnimation);

namespace {

constexpr float Frame = 1 / 30.0f, Pause = 30 * Frame;
constexpr Vector3 Squashed{1.02f, 0.95f, 1}, Upright{1};

struct Hop {
  Vector3 scale;
  float y;
  int scaleFrames, moveFrames;
};
// The heights are offsets from the resting position, not from the previous step, so the final 0
// lands exactly. The steps start at frames 30, 35, 43 and 48, and the loop restarts at 56.
constexpr Hop Hops[] = {
    {Squashed, -16, 5, 5}, {Upright, 21, 8, 7}, {Squashed, -16, 5, 5}, {Upright, 0, 8, 8}};

}  // namespace

void ActivateAnimation::OnEnabled() {
  claimLoopSeq.Kill();
  // The last run may have been stopped in the middle of a hop, so the pose is reset first.
  RectTransform& body = *canClaimObj;
  body.SetAnchoredY(buyTransOriginPos);
  body.SetLocalScale(1);
  claimLoopSeq = Sequence(*this).AppendInterval(Pause);
  float start = Pause;
  for (const Hop& hop : Hops) {
    const float scaleTime = static_cast<float>(hop.scaleFrames) * Frame;
    const float moveTime = static_cast<float>(hop.moveFrames) * Frame;
    claimLoopSeq.Insert(start, Tween::Scale(body, hop.scale, scaleTime).SetEase(Ease::InOutSine));
    claimLoopSeq.Insert(
        start,
        Tween::AnchoredMoveY(body, buyTransOriginPos + hop.y, moveTime).SetEase(Ease::InOutSine));
    start += scaleTime;
  }
  claimLoopSeq.SetLoops(Endless);
}

}  // namespace racer::ui
