#pragma once

#include <functional>
#include <string>

#include "engine/base/singleton.h"
#include "engine/math/math.h"

namespace racer::race {

// On the root of every effect's template: the effect plays for its duration, then returns to its
// pool or ends, as its kind has it.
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
  void SetScale(float scale);
  void ChangeDuration(float value) { duration = value; }
  // Grows each time that the effect is lent: who keeps one for later recycles it only while the
  // number is the same.
  std::uint32_t GetUse() const { return use; }

 protected:
  std::uint32_t use = 0;
};

// Shows effects by name: what a trail, a hit or a burst looks like is a template.
class GameEffectManager : public engine::Singleton<GameEffectManager> {
 public:
  // The position is local below a parent, else in the world. Null when there is no such effect.
  BaseEffect* ShowEffect(const std::string& type, engine::Vector3 pos, engine::SceneObject* parent,
                         float scale = 1);
  BaseEffect* ShowEffect(const std::string& type, engine::Vector3 pos, float scale,
                         const engine::Quaternion& rotation);
};

}  // namespace racer::race
