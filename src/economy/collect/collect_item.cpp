/*
 * Animates a single reward icon. Setup() chooses the image, and Do() then plays one sequence:
 * wait, pop up at a random spot nearby, pause, fly to the goal and report the landing. The
 * sequence is kept in mainTween so that destroying the icon stops it.
 */
#include "economy/collect/collect_item.h"

#include "economy/resources/image_loader.h"
#include "engine/effects/sprite_renderer.h"
#include "engine/math/random.h"

namespace racer::economy {

using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(CollectItem);

namespace {

// Returns a random distance in this range, with a random sign.
float Spread(float least, float most) {
  engine::Random& random = engine::Random::Shared();
  const float way = random.Range(least, most);
  return random.Range(0, 2) ? way : -way;
}

// Returns the seconds until the icon starts. From the fourth icon on, icons start at shorter
// intervals.
float GetDelay(int index) {
  // Icons 0, 1 and 2 wait 0, 0.1 and 0.2 seconds. Icon 3 waits 0.3 / 3 = 0.1 seconds, so it starts
  // together with icon 1 and ahead of icon 2.
  const float delay = static_cast<float>(index) * 0.1f;
  return index < 3 ? delay : delay / 3;
}

}  // namespace

void CollectItem::Setup(core::ResType type) {
  resourceType = type;
  ImageLoader::SetResIconSprite(*render, static_cast<std::int32_t>(type));
}

void CollectItem::Do(Vector3 from, Vector3 to, int index, std::function<void()> onComplete) {
  constexpr int ShowFrames = 12, StayFrames = 8, FlyFrames = 20;
  engine::Transform& place = GetTransform();
  place.SetPosition(from + Vector3(engine::Random::Shared().InsideUnitCircle() * 0.1f, 0));
  // Icons are reused from a pool, so the size and opacity left by an earlier flight must be reset.
  place.SetLocalScale(0);
  render->color.a = 0;
  // Must follow SetPosition(), because the spot is an offset from the new starting place.
  const Vector3 spot =
      place.GetLocalPosition() + Vector3(Spread(0.2f, 1.2f), Spread(0.1f, 0.5f), 0);
  const float show = GetSeconds(ShowFrames);
  // Join() runs a step alongside the one before it, so fading, moving and growing happen together.
  // At 30 frames per second, the icon appears in 0.4 seconds, stays for about 0.27 and flies for
  // about 0.67.
  mainTween =
      engine::Sequence(*this)
          .AppendInterval(GetDelay(index))
          .Append(Tween::Fade(*render, 1, show))
          .Join(Tween::LocalMove(*this, spot, show))
          .Join(Tween::Scale(*this, targetScale, show))
          .AppendInterval(GetSeconds(StayFrames))
          .Append(Tween::Move(*this, to, GetSeconds(FlyFrames)).SetEase(engine::Ease::InSine))
          .OnComplete(std::move(onComplete));
}

}  // namespace racer::economy
