#pragma once

#include <string>

#include "engine/base/singleton.h"
#include "engine/math/math.h"
#include "race/effects/base_effect.h"

namespace racer::race {

// Shows effects by name. Each effect is a template in Race/effects.
class GameEffectManager : public engine::Singleton<GameEffectManager> {
 public:
  // Whether the effect exists. Call this first if it may be missing, because ShowEffect logs
  // missing effects.
  static bool HasEffect(const std::string& type);
  // The position is relative to the parent, if any. Returns null if the effect does not exist.
  BaseEffect* ShowEffect(const std::string& type, engine::Vector3 pos, engine::SceneObject* parent,
                         float scale = 1);
  BaseEffect* ShowEffect(const std::string& type, engine::Vector3 pos, float scale,
                         const engine::Quaternion& rotation);
};

// Pools of unused effects by name. The effect returned last is reused first.
struct EffectCacheAsset {
  static BaseEffect* PopEffect(const std::string& effectName, engine::SceneObject* parent);
  static void PushEffect(const std::string& effectName, BaseEffect& effect);
};

// Parents of pooled effects. If they do not exist, pooled effects stay below the object where they
// were shown.
class GlobalEffectStocker : public engine::MonoSingleton<GlobalEffectStocker> {
  BOOST_DESCRIBE_CLASS(GlobalEffectStocker, (Component), (), (), ())
};
class NormalEffectStocker : public engine::MonoSingleton<NormalEffectStocker> {
 public:
  // Loads the effect templates while the athletes are presented, because loading is too slow during
  // the race.
  void OnCreated() override;

  BOOST_DESCRIBE_CLASS(NormalEffectStocker, (Component), (), (), ())
};

}  // namespace racer::race
