#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "proto/battle_response.pb.h"
#include "race/effects/base_effect.h"

namespace racer::race {

// Shows one lasting effect for each item or operation that affects an athlete.
class UnitEffect {
 public:
  // The name of the effect: "Item_" or "Operate_" and the id.
  static std::string EncodeEffectId(int stateType, int id);

  void ShowEffect(const response::SkillAndBuffState& effectState, engine::SceneObject& parent);
  void HideEffect(const response::SkillAndBuffState& effectState);
  void HideAllEffect();

 private:
  engine::OrderedMap<std::string, EffectHandle> EffectDict;
};

}  // namespace racer::race
