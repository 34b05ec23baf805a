#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "race/effects/base_effect.h"

namespace racer::race {

// The lasting effects of one athlete's model, by name.
class EffectHandler {
 public:
  // Replaces an effect of the same name.
  void AddEffect(const std::string& name, BaseEffect& effect);
  // Ends the effect with this name, unless it ends by itself.
  void RecycleEffect(const std::string& name, bool immediately);
  void RecycleAllEffect(bool immediately);
  BaseEffect* FindEffect(const std::string& name) const;  // or null

 private:
  engine::OrderedMap<std::string, EffectHandle> EffectDic;
};

}  // namespace racer::race
