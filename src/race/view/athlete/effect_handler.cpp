// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/athlete/effect_handler.h"

namespace racer::race {

void EffectHandler::AddEffect(const std::string& name, BaseEffect& effect) {}
void EffectHandler::RecycleEffect(const std::string& name, bool immediately) {}
void EffectHandler::RecycleAllEffect(bool immediately) {}
// The result is a null pointer, so a caller must check it before use.
BaseEffect* EffectHandler::FindEffect(const std::string& name) const { return {}; }

}  // namespace racer::race
