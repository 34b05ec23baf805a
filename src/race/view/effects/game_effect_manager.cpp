// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/effects/game_effect_manager.h"

namespace racer::race {

// Play, Recycle and SetScale leave an effect as it is, and both ShowEffect overloads return null
// whatever the name, so a caller checks the pointer before it uses the effect.
void BaseEffect::Play() {}
void BaseEffect::Recycle() {}
void BaseEffect::SetScale(float scale) {}
BaseEffect* GameEffectManager::ShowEffect(const std::string& type, engine::Vector3 pos,
                                          engine::SceneObject* parent, float scale) {
  return {};
}
BaseEffect* GameEffectManager::ShowEffect(const std::string& type, engine::Vector3 pos, float scale,
                                          const engine::Quaternion& rotation) {
  return {};
}

}  // namespace racer::race
