/*
 * Tracks the lasting effects on an athlete by name, so that a state shown twice adds nothing and
 * hiding it finds the same effect. Handles are checked before use, because an effect may be gone
 * while its entry remains.
 */
#include "race/units/unit_effect.h"

#include <fmt/core.h>

#include "race/effects/game_effect_manager.h"
#include "race/units/unit_types.h"

namespace racer::race {

// A type without an enumerator falls back to its number: an unnamed type 9 with id 12 gives
// "9_12".
std::string UnitEffect::EncodeEffectId(int stateType, int id) {
  const char* name = boost::describe::enum_to_string(static_cast<EffectStateType>(stateType),
                                                     static_cast<const char*>(nullptr));
  return name ? fmt::format("{}_{}", name, id) : fmt::format("{}_{}", stateType, id);
}

void UnitEffect::ShowEffect(const response::SkillAndBuffState& effectState,
                            engine::SceneObject& parent) {
  const std::string name = EncodeEffectId(effectState.statetype(), effectState.skillid());
  // Most states have no effect of their own.
  if (EffectDict.contains(name) || !GameEffectManager::HasEffect(name)) return;
  BaseEffect* effect = GameEffectManager::Instance().ShowEffect(name, {}, &parent);
  // A failed start is not recorded, so a later call can try again.
  if (effect) EffectDict[name] = effect;
}

void UnitEffect::HideEffect(const response::SkillAndBuffState& effectState) {
  const auto shown =
      EffectDict.find(EncodeEffectId(effectState.statetype(), effectState.skillid()));
  if (shown == EffectDict.end()) return;
  if (BaseEffect* effect = shown->second.Get()) effect->Recycle();
  EffectDict.erase(shown);
}

void UnitEffect::HideAllEffect() {
  // The dictionary is emptied before any effect is recycled.
  for (const auto& [name, shown] : std::exchange(EffectDict, {})) {
    if (BaseEffect* effect = shown.Get()) effect->Recycle();
  }
}

}  // namespace racer::race
