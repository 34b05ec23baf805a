// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/units/unit_effect.h"

namespace racer::race {

// Shows and hides no effects and leaves EffectDict untouched. EncodeEffectId ignores both of its
// arguments and returns a default string.
std::string UnitEffect::EncodeEffectId(int stateType, int id) { return {}; }
void UnitEffect::ShowEffect(const response::SkillAndBuffState& effectState,
                            engine::SceneObject& parent) {}
void UnitEffect::HideEffect(const response::SkillAndBuffState& effectState) {}
void UnitEffect::HideAllEffect() {}

}  // namespace racer::race
