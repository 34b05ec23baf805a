#include "ui/toolkit/particle_effect_runtime_check.h"

#include "engine/effects/particle_system.h"

namespace racer::ui {

RACER_COMPONENT(ParticleEffectRuntimeCheck);

void ParticleEffectRuntimeCheck::OnEnabled() {
  const auto systems = GetComponentsInChildren<engine::ParticleSystem>(true);
  particleSystems.assign(systems.begin(), systems.end());
  for (engine::ParticleSystem* system : systems) system->Play();
}

void ParticleEffectRuntimeCheck::OnLateUpdate() {
  particleCount = 0;
  for (const engine::Ref<engine::ParticleSystem>& system : particleSystems) {
    if (system) particleCount += system->GetCount();
  }
  maxParticleCount = std::max(maxParticleCount, particleCount);
}

}  // namespace racer::ui
