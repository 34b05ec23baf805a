#pragma once

#include "race/effects/simulate_effect.h"

// Effects of individual species that end in a special way.
namespace racer::race {

// The penguin's magic cape, which dissolves.
class TonyCloakEffect : public BaseEffect {
 public:
  void Play() override;
  void Recycle() override;
  void RecycleImmediately() override { engine::Destroy(&GetObject()); }

 private:
  engine::Ref<engine::ParticleSystem> cloakEffect;
  bool isEnding = false;

  BOOST_DESCRIBE_CLASS(TonyCloakEffect, (BaseEffect), (), (), (cloakEffect))
};

// A trail that a template can show and fade without an athlete.
class RedPandaSkillEffect : public engine::Component {
 public:
  std::string materialColorKey = "_Main_Tex_Color", materialFloatKey = "_Float15";
  float startAlpha = 1;

  void Play();
  void HideEffect(bool immediately);

 private:
  void SetAlpha(float alpha);

  engine::Ref<SimulateEffect> skillTrailEffect;
  std::vector<engine::Ref<engine::Material>> materials;

  BOOST_DESCRIBE_CLASS(RedPandaSkillEffect, (Component),
                       (materialColorKey, materialFloatKey, startAlpha, Play, HideEffect), (),
                       (skillTrailEffect))
};

}  // namespace racer::race
