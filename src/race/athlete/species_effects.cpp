/*
 * Ends two effects by fading them out and then destroying their objects. The cloak lowers the
 * alpha of its particle systems, while the trail lowers the alpha of materials that it collects in
 * Play, so Play has to run before HideEffect for the fade to reach them.
 */
#include "race/athlete/species_effects.h"

namespace racer::race {

RACER_COMPONENT(TonyCloakEffect);
RACER_COMPONENT(RedPandaSkillEffect);

void TonyCloakEffect::Play() {
  BaseEffect::Play();
  if (cloakEffect) cloakEffect->Play();
}

void TonyCloakEffect::Recycle() {
  // The exchange lets only the first call start the ending. Later calls would add more tweens and
  // a second destruction.
  if (!cloakEffect || std::exchange(isEnding, true)) return;
  constexpr float Dissolving = 0.4f, End = 1;
  cloakEffect->Stop();
  for (engine::ParticleSystem* system : GetComponentsInChildren<engine::ParticleSystem>()) {
    engine::Tween::To(
        *system, [system] { return system->alpha; },
        [system](float alpha) { system->alpha = alpha; }, 0, Dissolving);
  }
  // The delay of 1 second leaves room for the fade of 0.4 seconds to finish first.
  engine::DelayedCall(*this, End, [this] { RecycleImmediately(); }).SetUnscaled();
}

void RedPandaSkillEffect::Play() {
  materials.clear();
  for (const auto& system : skillTrailEffect->particleSystems) {
    if (system) materials.push_back(&system->GetOwnMaterial());
  }
  skillTrailEffect->Play();
}

void RedPandaSkillEffect::HideEffect(bool immediately) {
  if (immediately) return engine::Destroy(&GetObject());
  engine::Tween::Run(*this, startAlpha, 0.0f, 0.4f, [this](float alpha) {
    SetAlpha(alpha);
  }).OnComplete([this] { engine::Destroy(&GetObject()); });
}

void RedPandaSkillEffect::SetAlpha(float alpha) {
  for (const auto& material : materials) {
    if (!material) continue;
    if (engine::Color* color = material->FindColor(materialColorKey)) color->a = alpha;
    if (float* value = material->FindFloat(materialFloatKey)) *value = alpha;
  }
}

}  // namespace racer::race
