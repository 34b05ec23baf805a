#pragma once

#include <string>

#include "engine/scene/transform.h"

namespace racer::race {

// The root component of every effect template. Plays for its duration, then returns to a pool for
// reuse. Some derived effects fade out and are destroyed instead.
class BaseEffect : public engine::Component {
 public:
  float duration = 2;
  bool isAutoRecycle = true;
  bool global = false;  // its pool is outside the race scene, so that the effect outlives the scene

  bool IsAutoRecycle() const { return isAutoRecycle; }
  virtual void Play();
  // Does nothing if the effect is already pooled or fading out.
  virtual void Recycle();
  virtual void RecycleImmediately() { Recycle(); }
  // `scale` is relative to the size in the template.
  void SetScale(float scale);
  void ChangeDuration(float seconds) { duration = seconds; }
  // Sets the name of the effect's pool. Without a pool, the effect is never recycled.
  void SetupRecycle(std::string name) { poolName = std::move(name); }
  // Returns a number that changes when the effect ends, because the object may then be reused for
  // another effect. To refer to an effect, use EffectHandle.
  std::uint32_t GetGeneration() const { return use; }

  void OnUpdate() override;

 protected:
  std::uint32_t use = 0;

 private:
  bool isShown = false;
  float recycleTimer = 0;
  engine::Vector3 initScale{0};
  std::string poolName;

  BOOST_DESCRIBE_CLASS(BaseEffect, (Component), (duration, isAutoRecycle, global), (), ())
};

// A reference to an effect. Is null once the effect has ended, even if its object has been reused
// for another effect.
class EffectHandle {
 public:
  EffectHandle() = default;
  EffectHandle(BaseEffect* effect) : effect(effect), use(effect ? effect->GetGeneration() : 0) {}

  explicit operator bool() const { return effect && effect->GetGeneration() == use; }
  BaseEffect* Get() const { return *this ? effect.Get() : nullptr; }

 private:
  engine::Ref<BaseEffect> effect;
  std::uint32_t use = 0;
};

}  // namespace racer::race
