/*
 * Fades an effect out before it is recycled and restores it when it is played again. OnCreated
 * records the original emission rates, trail times and material alphas. Recycle lowers the current
 * values to zero in one sequence and then calls RecycleImmediately, while Play writes the recorded
 * values back.
 */
#include "race/effects/simulate_effect.h"

namespace racer::race {

RACER_COMPONENT(SimulateEffect);

namespace {

template <class T>
void FillWithAllBelow(std::vector<engine::Ref<T>>& list, const engine::Component& top) {
  // A list that is already filled is kept, so a template can limit which parts are affected.
  if (!list.empty()) return;
  for (T* found : top.GetComponentsInChildren<T>(true)) list.push_back(found);
}

}  // namespace

void SimulateEffect::OnCreated() {
  // Both lists must be complete before the loops below record values from them.
  FillWithAllBelow(particleSystems, *this);
  FillWithAllBelow(trailRenders, *this);
  for (const auto& system : particleSystems) {
    simulateParticleDatas.push_back({system, system->rate, system->rateOverDistance});
  }
  for (const auto& trail : trailRenders) simulateTrailDatas.push_back({trail, trail->time});
  for (const auto& system : alphaParticleSystems) RecordAlpha(system->GetOwnMaterial());
}

void SimulateEffect::RecordAlpha(engine::Material& material) {
  const auto record = [&](float* value, bool fades) {
    // A property that the material lacks gives a null pointer and is not recorded.
    if (value) alphas.push_back({&material, value, *value, fades});
  };
  const auto findAlpha = [&](const std::string& key) {
    engine::Color* color = material.FindColor(key);
    return color ? &color->a : nullptr;
  };
  record(findAlpha(materialColorKey), true);
  record(material.FindFloat(materialFloatKey), true);
  // The tint alpha does not take part in the fade, but Play still restores it.
  record(findAlpha(materialTintColorKey), false);
}

void SimulateEffect::SetAlpha(float factor, bool isRestoring) {
  for (const MaterialAlpha& alpha : alphas) {
    // The result is based on the first value, so steps do not add up: 0.8 with a factor of 0.5
    // gives 0.4. The value lies inside the material, so it is written only while the material
    // exists.
    if (alpha.material && (alpha.fades || isRestoring)) *alpha.value = alpha.first * factor;
  }
}

void SimulateEffect::Play() {
  BaseEffect::Play();
  // A fade still running would overwrite the values restored below.
  hideAnimSeq.Kill();
  for (const SimulateParticleData& data : simulateParticleDatas) {
    data.Particle->rate = data.rate;
    data.Particle->rateOverDistance = data.rateOverDistance;
  }
  for (const SimulateTrailData& data : simulateTrailDatas) data.trail->time = data.Time;
  SetAlpha(1, true);
  for (const auto& system : particleSystems) system->Play();
}

void SimulateEffect::Recycle() {
  if (!delayRecycle) return RecycleImmediately();
  if (hideAnimSeq) return;  // already fading
  using engine::Tween;
  hideAnimSeq = engine::Sequence(*this);
  for (const SimulateParticleData& data : simulateParticleDatas) {
    engine::ParticleSystem* system = data.Particle.Get();
    if (!system) continue;
    // The rates are captured when the fade starts, so a rate of 20 is 5 when part reaches 0.25.
    const auto setPart = [system, rate = system->rate, far = system->rateOverDistance](float part) {
      system->rate = rate * part;
      system->rateOverDistance = far * part;
    };
    hideAnimSeq.Join(Tween::Run(*system, 1.0f, 0.0f, changeRateDuration, setPart));
  }
  for (const SimulateTrailData& data : simulateTrailDatas) {
    if (data.trail) hideAnimSeq.Join(Tween::TrailTime(*data.trail, 0, changeRateDuration));
  }
  hideAnimSeq.Join(Tween::Run(*this, startAlpha, 0.0f, changeRateDuration,
                              [this](float factor) { SetAlpha(factor, false); }));
  // The joined tweens share one duration, so emission, trails and alpha have all reached zero when
  // the effect is recycled.
  hideAnimSeq.OnComplete([this] { RecycleImmediately(); });
}

}  // namespace racer::race
