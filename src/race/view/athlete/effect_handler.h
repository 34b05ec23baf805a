#pragma once

#include <string>

#include "engine/base/object.h"
#include "engine/base/ordered_map.h"

namespace racer::race {

class BaseEffect;

// The lasting effects of one athlete's model, by name.
class EffectHandler {
 public:
  // Replaces an effect of the same name.
  void AddEffect(const std::string& name, BaseEffect& effect);
  void RecycleEffect(const std::string& name, bool immediately);
  void RecycleAllEffect(bool immediately);
  BaseEffect* FindEffect(const std::string& name) const;  // or null

 private:
  engine::OrderedMap<std::string, engine::Ref<BaseEffect>> EffectDic;
};

}  // namespace racer::race
