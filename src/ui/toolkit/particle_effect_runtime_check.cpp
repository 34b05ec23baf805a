/*
 * Measures how many particles an effect shows at once and collects the results of several effects
 * in one JSON file. Enabling the component starts the particle systems, each late update refreshes
 * the count and its maximum, and DestroyWaitSeconds() finally writes the maximum and raises a
 * static event. As that event is shared by all effects, one manager can count them down.
 */
#include "ui/toolkit/particle_effect_runtime_check.h"

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/effects/particle_system.h"
#include "engine/task/waits.h"

namespace racer::ui {

RACER_COMPONENT(ParticleEffectRuntimeCheck);
RACER_COMPONENT(ParticleEffectRuntimeCheckMgr);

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
  // Compares totals of whole frames, so systems that peak at different times do not add up their
  // separate peaks.
  maxParticleCount = std::max(maxParticleCount, particleCount);
}

engine::Task<> ParticleEffectRuntimeCheck::DestroyWaitSeconds(float seconds,
                                                              std::filesystem::path results) {
  co_await engine::Seconds(seconds);
  EffectData data;
  if (const auto earlier = engine::ReadFile(results)) {
    engine::ReadJsonOrLog(*earlier, data, results.string());
  }
  // Both lists must grow together, because an effect's name and number share an index.
  data.effectPath.push_back(GetObject().GetName());
  data.effectCount.push_back(maxParticleCount);
  engine::WriteFile(results, engine::WriteJson(data));
  OnTaskCompleted.Raise();
}

void ParticleEffectRuntimeCheckMgr::OnCreated() {
  ParticleEffectRuntimeCheck::OnTaskCompleted +=
      engine::Bind<&ParticleEffectRuntimeCheckMgr::OnTaskCompleted>(this);
}

}  // namespace racer::ui
