#pragma once

#include "engine/effects/particle_system.h"
#include "engine/tween/tween.h"

namespace racer::race {

// Knocks a track object away from the athlete that hits it, until it vanishes in a puff.
class InteractBarrierAnim : public engine::Component {
 public:
  float yFly = 1.5f;           // extra height of the flight
  float knockDistance = 8;     // meters
  float knockDuration = 0.9f;  // seconds
  float rotation = 540;        // degrees

  // Flies away from `trigger` or, if it is null, in the direction that the object faces.
  void DoToDieAnim(const engine::Transform* trigger);
  // Stops the flight and puts the object back.
  void Reset();
  void ShowBody(bool value) { body->SetActive(value); }
  // Vanishes in place.
  void DoToExist();

  void OnCreated() override { defBodyPos = bodyContent->GetLocalPosition(); }
  void OnDestroyed() override { beHitAnim.Kill(); }

 protected:
  virtual void StartEffects() {}
  virtual void StopEffects() { destroyEffect->Stop(); }

  engine::Ref<engine::ParticleSystem> destroyEffect;

 private:
  void PutBack();

  engine::Ref<engine::Transform> bodyContent;  // the part that flies
  engine::Ref<engine::SceneObject> body;       // the part that tumbles
  engine::Tween beHitAnim;
  engine::Vector3 defBodyPos{0};

  BOOST_DESCRIBE_CLASS(InteractBarrierAnim, (Component),
                       (yFly, knockDistance, knockDuration, rotation), (destroyEffect),
                       (bodyContent, body))
};

// Also shows a crash that is visible from afar.
class InteractCowAnim : public InteractBarrierAnim {
  void StartEffects() override;
  void StopEffects() override;

  engine::Ref<engine::ParticleSystem> impactEffect, crashEffect;

  BOOST_DESCRIBE_CLASS(InteractCowAnim, (InteractBarrierAnim), (), (), (impactEffect, crashEffect))
};

}  // namespace racer::race
