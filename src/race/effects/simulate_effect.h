#pragma once

#include <string>
#include <vector>

#include "engine/effects/particle_system.h"
#include "engine/effects/trail.h"
#include "engine/tween/tween.h"
#include "race/effects/base_effect.h"

namespace racer::race {

// Particles and trails that fade out: emission stops gradually, and existing particles fade.
class SimulateEffect : public BaseEffect {
 public:
  bool delayRecycle = false;
  float changeRateDuration = 0;  // duration of the fade in seconds
  // The parts that fade. If particleSystems or trailRenders is empty, all particle systems or
  // trails of the effect are used.
  std::vector<engine::Ref<engine::ParticleSystem>> particleSystems, alphaParticleSystems;
  std::vector<engine::Ref<engine::Trail>> trailRenders;
  // Material properties that hold the alpha of alphaParticleSystems.
  std::string materialColorKey = "_Main_Tex_Color", materialFloatKey = "_Float15",
              materialTintColorKey = "_TintColor";
  float startAlpha = 1;

  void OnCreated() override;
  void Play() override;
  void Recycle() override;
  void RecycleImmediately() override { engine::Destroy(&GetObject()); }
  void OnDestroyed() override { hideAnimSeq.Kill(); }

 private:
  struct SimulateParticleData {
    engine::Ref<engine::ParticleSystem> Particle;
    float rate, rateOverDistance;
  };
  struct SimulateTrailData {
    engine::Ref<engine::Trail> trail;
    float Time;
  };
  // An alpha value of a material, with its initial value.
  struct MaterialAlpha {
    engine::Ref<engine::Material> material;
    float* value;
    float first;
    bool fades;
  };

  void RecordAlpha(engine::Material& material);
  void SetAlpha(float factor, bool isRestoring);

  std::vector<SimulateParticleData> simulateParticleDatas;
  std::vector<SimulateTrailData> simulateTrailDatas;
  std::vector<MaterialAlpha> alphas;
  engine::Tween hideAnimSeq;

  BOOST_DESCRIBE_CLASS(SimulateEffect, (BaseEffect),
                       (delayRecycle, changeRateDuration, particleSystems, alphaParticleSystems,
                        trailRenders, materialColorKey, materialFloatKey, materialTintColorKey,
                        startAlpha),
                       (), ())
};

}  // namespace racer::race
