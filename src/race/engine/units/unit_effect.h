#pragma once

#include <string>

#include "engine/base/object.h"
#include "engine/base/ordered_map.h"
#include "proto/battle_response.pb.h"

namespace racer::engine {
class SceneObject;
}

namespace racer::race {

class BaseEffect;

// One lasting effect for each item or operation that works on an athlete.
class UnitEffect {
 public:
  static std::string EncodeEffectId(int stateType, int id);

  void ShowEffect(const response::SkillAndBuffState& effectState, engine::SceneObject& parent);
  void HideEffect(const response::SkillAndBuffState& effectState);
  void HideAllEffect();

 private:
  engine::OrderedMap<std::string, engine::Ref<BaseEffect>> EffectDict;
};

}  // namespace racer::race
