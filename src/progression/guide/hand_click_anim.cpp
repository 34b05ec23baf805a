/*
 * Plays an endless tapping motion on the hand while the component is enabled. OnEnabled() builds
 * the sequence from the hand's current pose, and OnDisabled() restores that pose.
 */
#include "progression/guide/hand_click_anim.h"

namespace racer::progression {

using engine::Tween;

RACER_COMPONENT(HandClickAnim);

void HandClickAnim::OnEnabled() {
  engine::Transform& hand = *handRectTransform;
  const float restY = hand.GetLocalPosition().y;
  const engine::Vector3 restScale = hand.GetLocalScale(), restTurn = hand.GetLocalEuler();
  // Join() runs a tween alongside the appended one. With the defaults, the hand moves down by 10
  // and shrinks to 0.9 in 0.1 seconds, then returns in another 0.1.
  clickSequence = engine::Sequence(*this)
                      .Append(Tween::LocalMoveY(hand, restY + clickDownDistance, clickDuration))
                      .Join(Tween::Scale(hand, restScale * scaleAmount, clickDuration))
                      .Join(Tween::LocalRotate(hand, {0, 0, rotationAmount}, clickDuration))
                      .Append(Tween::LocalMoveY(hand, restY, clickDuration))
                      .Join(Tween::Scale(hand, restScale, clickDuration))
                      .Join(Tween::LocalRotate(hand, restTurn, clickDuration))
                      .SetLoops(engine::Endless)
                      .SetUnscaled();
}

void HandClickAnim::OnDisabled() {
  // Rewinding must come first. Otherwise the next OnEnabled() would take a half-pressed pose as
  // the rest pose.
  clickSequence.Rewind();
  clickSequence.Kill();
}

}  // namespace racer::progression
