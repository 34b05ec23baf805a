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
  bool global = false;  // pooled outside the race scene, to survive it

  bool IsAutoRecycle() const { return isAutoRecycle; }
  virtual void Play();
  // Ignored if the effect is already pooled or fading out.
  virtual void Recycle();
  virtual void RecycleImmediately() { Recycle(); }
  // Relative to the size in the template.
  void SetScale(float scale);
  void ChangeDuration(float seconds) { duration = seconds; }
  // Sets the name of its pool. Without one it is never recycled.
  void SetupRecycle(std::string name) { poolName = std::move(name); }
  // Changes when the effect ends, because it may then be reused elsewhere. To keep an effect, use
  // EffectHandle.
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

// An owner's reference to an effect. Tests false once the effect has ended, even if it has been
// reused by then.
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
