/*
 * Plays the flight of a track object after a hit: it arcs away while tumbling, vanishes in a puff
 * and returns unseen to its rest position. One sequence drives all of this and calls StartEffects
 * and StopEffects at its two ends, where subclasses add their particles. Reset cuts the sequence
 * short.
 */
#include "race/units/knock_away_anim.h"

namespace racer::race {

using engine::Ease;
using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(InteractBarrierAnim);
RACER_COMPONENT(InteractCowAnim);

namespace {

// Returns the direction in which the object flies away. It never points down.
Vector3 GetKnockDirection(const engine::Transform& thing, const engine::Transform* trigger) {
  const Vector3 way = trigger ? engine::Normalize(thing.GetPosition() - trigger->GetPosition())
                              : thing.GetForward();
  // A way of (0.6, -0.8, 0) is flattened and stretched to (1, 0, 0).
  return way.y < 0 ? engine::Normalize(Vector3(way.x, 0, way.z)) : way;
}

}  // namespace

void InteractBarrierAnim::DoToDieAnim(const engine::Transform* trigger) {
  // Finishing an earlier flight puts the body back, so that the start is not taken from mid-air.
  beHitAnim.Complete();
  ShowBody(true);
  const Vector3 start = bodyContent->GetPosition();
  const Vector3 end = start + GetKnockDirection(*bodyContent, trigger) * knockDistance;
  const float half = knockDuration / 2;
  // X and Z move evenly while Y eases up for one half and down for the other, which makes the arc.
  // With the default 0.9 s the body vanishes at 0.72 s, and the extra second leaves time for the
  // puff before StopEffects.
  beHitAnim = engine::Sequence(*this)
                  .AppendCallback([this] { StartEffects(); })
                  .Append(Tween::MoveX(*bodyContent, end.x, knockDuration).SetEase(Ease::Linear))
                  .Join(Tween::MoveZ(*bodyContent, end.z, knockDuration).SetEase(Ease::Linear))
                  .Join(Tween::MoveY(*bodyContent, end.y + yFly, half).SetEase(Ease::OutCubic))
                  .Join(Tween::LocalRotateThrough(*body, {-rotation, 0, 0}, knockDuration)
                            .SetEase(Ease::Linear))
                  .Insert(half, Tween::MoveY(*bodyContent, end.y, half).SetEase(Ease::InCubic))
                  .InsertCallback(knockDuration * 0.8f, [this] { DoToExist(); })
                  .AppendInterval(1)
                  .OnComplete([this] {
                    PutBack();
                    StopEffects();
                  });
}

void InteractBarrierAnim::DoToExist() {
  ShowBody(false);
  destroyEffect->Play();
}

void InteractBarrierAnim::PutBack() {
  bodyContent->SetLocalPosition(defBodyPos);
  body->GetTransform().SetLocalRotation({1, 0, 0, 0});
}

void InteractBarrierAnim::Reset() {
  if (!beHitAnim) return;
  // A killed sequence does not reach its completion callback, so PutBack is called here.
  beHitAnim.Kill();
  PutBack();
}

void InteractCowAnim::StartEffects() {
  impactEffect->Play();
  crashEffect->GetObject().SetActive(true);
  crashEffect->Play();
}

void InteractCowAnim::StopEffects() {
  InteractBarrierAnim::StopEffects();
  impactEffect->Stop();
  crashEffect->Stop();
  crashEffect->GetObject().SetActive(false);
}

}  // namespace racer::race
