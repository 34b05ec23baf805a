#pragma once

#include <string>

#include "engine/scene/transform.h"

namespace racer::race {

// On the root of every effect's template: the effect plays for its duration, then rests until it is
// needed again. Some kinds end instead, once they have faded.
class BaseEffect : public engine::Component {
 public:
  float duration = 2;
  bool isAutoRecycle = true;
  bool global = false;  // rests where it outlives the race scene

  bool IsAutoRecycle() const { return isAutoRecycle; }
  virtual void Play();
  // Harmless on an effect that rests, and on one that is fading out.
  virtual void Recycle();
  virtual void RecycleImmediately() { Recycle(); }
  // Of the size that its template has.
  void SetScale(float scale);
  void ChangeDuration(float seconds) { duration = seconds; }
  // The name under which it rests; without one it is never put away.
  void SetupRecycle(std::string name) { restName = std::move(name); }
  // Grows each time that the effect ends: who keeps one for later recycles it only while the number
  // is the same.
  std::uint32_t GetUse() const { return use; }

  void OnUpdate() override;

 protected:
  std::uint32_t use = 0;

 private:
  bool isShown = false;
  float recycleTimer = 0;
  engine::Vector3 initScale{0};
  std::string restName;

  BOOST_DESCRIBE_CLASS(BaseEffect, (Component), (duration, isAutoRecycle, global), (), ())
};

// An effect as its owner keeps it: tests false from the moment in which it has ended, even when it
// is shown for somebody else by then.
class ShownEffect {
 public:
  ShownEffect() = default;
  ShownEffect(BaseEffect* effect) : effect(effect), use(effect ? effect->GetUse() : 0) {}

  explicit operator bool() const { return effect && effect->GetUse() == use; }
  BaseEffect* Get() const { return *this ? effect.Get() : nullptr; }

 private:
  engine::Ref<BaseEffect> effect;
  std::uint32_t use = 0;
};

}  // namespace racer::race
