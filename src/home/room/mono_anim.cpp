/*
 * Animates furniture and athletes with short tweens of scale, position and rotation. Click,
 * DragStart and DragEnd first complete what still runs on the object, while the two methods for
 * playable furniture stop it at its current size. The unlock animations are returned for the
 * caller to control, and InteractionTransfer adds its steps to the caller's sequence.
 */
#include "home/room/mono_anim.h"

namespace racer::home {

using engine::Ease;
using engine::Transform;
using engine::Tween;
using engine::Vector3;

namespace {

// Completes the running animations, so that the next one starts from where the object rests.
void Finish(Transform& content) { Tween::KillAll(content.GetObject(), true); }

Tween ScaleUp(Transform& content, float scale) {
  constexpr float Seconds = 0.2f, Overshoot = 5;
  // OutBack shoots past the target and settles back. This works downward too: from 1.05 to 1 the
  // scale briefly dips below 1.
  return Tween::Scale(content, scale, Seconds).SetEase(Ease::OutBack, Overshoot);
}

}  // namespace

void MonoAnim::Click(Transform& content) {
  Finish(content);
  // A punch returns to the scale it started from, so starting it in the middle of another
  // animation would leave the wrong size.
  Tween::PunchScale(content, Vector3(0.1f), 0.3f, 10, 0.5f);
}

void MonoAnim::DragStart(Transform& content) {
  constexpr float Lift = 0.7f;
  Finish(content);
  // Lifts only the visible part, at once. The object itself keeps its position, and DragEnd sets
  // the part back to 0.
  content.SetLocalPosition({0, Lift, 0});
  ScaleUp(content, 1.05f);
}

void MonoAnim::DragEnd(Transform& content) {
  Finish(content);
  content.SetLocalPosition(Vector3(0));
  ScaleUp(content, 1);
}

void MonoAnim::DragAnimalEnd(Transform& content) {
  engine::Sequence(content)
      .Append(Tween::LocalMove(content, Vector3(0), 0.04f))
      .Append(Tween::Scale(content, {1.3f, 0.7f, 1.3f}, 0.1f))
      .Append(Tween::Scale(content, 1, 0.15f));
}

void MonoAnim::PlayableAnim(Transform& content) {
  // Unlike Finish, does not jump to the end, so furniture that is still shrinking grows again from
  // its current size.
  Tween::KillAll(content.GetObject());
  ScaleUp(content, 1.1f);
}

void MonoAnim::ResetPlayableAnim(Transform& content) {
  Tween::KillAll(content.GetObject());
  Tween::Scale(content, 1, 0.1f).SetEase(Ease::InSine);
}

Tween MonoAnim::UnlockAnim(Transform& thing) {
  constexpr float Wait = 0.5f, Step = 0.1f;
  // Hides the object during the wait. The whole animation takes 0.5 + 4 × 0.1 = 0.9 seconds.
  thing.SetLocalScale(0);
  return engine::Sequence()
      .AppendInterval(Wait)
      .Append(Tween::Scale(thing, {1.2f, 0.8f, 1.2f}, Step))
      .Append(Tween::Scale(thing, {0.8f, 1.2f, 0.8f}, Step))
      .Append(Tween::Scale(thing, {1.1f, 0.9f, 1.1f}, Step))
      .Append(Tween::Scale(thing, 1, Step));
}

Tween MonoAnim::UnlockIdleAnim(Transform& content) {
  // Repeats until it is killed, which can happen at any scale, so OnKill restores 1.
  return engine::Sequence(content)
      .AppendInterval(0.6f)
      .Append(Tween::Scale(content, {1.15f, 0.85f, 1.15f}, 0.1f))
      .Append(Tween::Scale(content, {0.9f, 1.1f, 0.9f}, 0.1f))
      .SetLoops(engine::Endless, engine::LoopType::BackAndForth)
      .OnKill([&content] { content.SetLocalScale(1); });
}

void MonoAnim::InteractionTransfer(Tween& sequence, const Transform& place, Transform& athlete,
                                   Transform& content) {
  constexpr float Glide = 0.4f;
  // Taken before the athlete moves, because the visible part moves along with it. If an unrotated
  // athlete jumps from x = 1 to x = 4, the part is put back at x = 1, which is -3 locally, and
  // then glides to 0.
  const Vector3 position = content.GetPosition();
  const engine::Quaternion rotation = content.GetRotation();
  athlete.SetPosition(place.GetPosition());
  athlete.SetRotation(place.GetRotation());
  content.SetPosition(position);
  content.SetRotation(rotation);
  sequence.Append(Tween::LocalMove(content, Vector3(0), Glide))
      .Join(Tween::LocalRotate(content, Vector3(0), Glide));
}

}  // namespace racer::home
