/*
 * Keeps the latest effect under each name and ends it when it is replaced or recycled; effects
 * that recycle themselves are dropped from the map but left to play out.
 */
#include "race/athlete/effect_handler.h"

#include "engine/base/find_value.h"

namespace racer::race {

namespace {

void End(const EffectHandle& shown, bool immediately) {
  BaseEffect* effect = shown.Get();
  if (!effect || effect->IsAutoRecycle()) return;
  if (immediately) {
    effect->RecycleImmediately();
  } else {
    effect->Recycle();
  }
}

}  // namespace

void EffectHandler::AddEffect(const std::string& name, BaseEffect& effect) {
  const EffectHandle earlier = std::exchange(EffectDic[name], EffectHandle(&effect));
  // The same object may be added again under its name; ending it then would cut off the effect
  // just stored.
  if (earlier.Get() != &effect) End(earlier, true);
}

void EffectHandler::RecycleEffect(const std::string& name, bool immediately) {
  const auto found = EffectDic.find(name);
  if (found == EffectDic.end()) return;
  const EffectHandle effect = found->second;
  EffectDic.erase(found);
  End(effect, immediately);
}

void EffectHandler::RecycleAllEffect(bool immediately) {
  // The map is emptied before the first effect ends, so the loop doesn't depend on a map that
  // could change meanwhile.
  for (const auto& [name, effect] : std::exchange(EffectDic, {})) End(effect, immediately);
}

BaseEffect* EffectHandler::FindEffect(const std::string& name) const {
  const auto* const found = engine::FindValue(EffectDic, name);
  return found ? found->Get() : nullptr;
}

}  // namespace racer::race
