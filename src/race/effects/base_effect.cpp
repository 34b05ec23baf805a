/*
 * Runs an effect from Play to its return to the pool. OnUpdate adds up the time since Play and
 * calls Recycle once the duration is reached.
 */
#include "race/effects/base_effect.h"

#include "engine/loop/time.h"
#include "race/effects/game_effect_manager.h"

namespace racer::race {

RACER_COMPONENT(BaseEffect);

void BaseEffect::Play() {
  engine::SceneObject& object = GetObject();
  // Detaches the effect from an inactive parent, because it would be invisible there.
  if (object.GetParent() && !object.GetParent()->IsActiveInHierarchy()) object.SetParent(nullptr);
  isShown = true;
  recycleTimer = 0;
  // Restarts particles and animations.
  object.SetActive(false);
  object.SetActive(true);
}

void BaseEffect::Recycle() {
  if (poolName.empty() || !std::exchange(isShown, false)) return;
  // From here on, an EffectHandle taken during this use is null.
  ++use;
  EffectCacheAsset::PushEffect(poolName, *this);
}

void BaseEffect::SetScale(float scale) {
  engine::Transform& place = GetTransform();
  // The first scale is kept as the base, so calling SetScale(2) twice doubles the size only once.
  if (initScale == engine::Vector3(0)) initScale = place.GetLocalScale();
  place.SetLocalScale(initScale * scale);
}

void BaseEffect::OnUpdate() {
  if (!isAutoRecycle) return;
  recycleTimer += engine::Time::Delta();
  if (recycleTimer >= duration) Recycle();
}

}  // namespace racer::race
