#pragma once

#include <string>

#include "engine/base/singleton.h"
#include "engine/math/math.h"
#include "race/effects/base_effect.h"

namespace racer::race {

// Shows effects by name: what a trail, a hit or a burst looks like is a template in the folder
// Race/effects.
class GameEffectManager : public engine::Singleton<GameEffectManager> {
 public:
  // For names that need not have one. Showing one that is missing is a mistake, which the log
  // tells.
  static bool HasEffect(const std::string& type);
  // The position is local below a parent, else in the world. Null when there is no such effect.
  BaseEffect* ShowEffect(const std::string& type, engine::Vector3 pos, engine::SceneObject* parent,
                         float scale = 1);
  BaseEffect* ShowEffect(const std::string& type, engine::Vector3 pos, float scale,
                         const engine::Quaternion& rotation);
};

// The effects that rest, by name. The one that came last is lent first.
struct EffectCacheAsset {
  static BaseEffect* PopEffect(const std::string& effectName, engine::SceneObject* parent);
  static void PushEffect(const std::string& effectName, BaseEffect& effect);
};

// Where effects rest. Without these in the scene they rest where they were shown.
class GlobalEffectStocker : public engine::MonoSingleton<GlobalEffectStocker> {
  BOOST_DESCRIBE_CLASS(GlobalEffectStocker, (Component), (), (), ())
};
class NormalEffectStocker : public engine::MonoSingleton<NormalEffectStocker> {
 public:
  // Reads what effects look like while the athletes are presented: running, no frame has the time.
  void OnCreated() override;

  BOOST_DESCRIBE_CLASS(NormalEffectStocker, (Component), (), (), ())
};

}  // namespace racer::race
