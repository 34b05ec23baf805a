// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/athlete/effect_color_handler.h"

namespace racer::race {

void EffectColorHandler::ChangeColor(const engine::Color& color, float seconds) {}
void EffectColorHandler::ResetAllColor() {}

}  // namespace racer::race
