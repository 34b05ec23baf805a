#pragma once

#include "engine/effects/particle_system.h"
#include "engine/tween/tween.h"

namespace racer::race {

// Lets a thing on the track fly away, tumbling, from whoever runs into it, and end in a puff.
class InteractBarrierAnim : public engine::Component {
 public:
  float yFly = 1.5f;           // how high it rises beyond its way
  float knockDistance = 8;     // metres
  float knockDuration = 0.9f;  // seconds
  float rotation = 540;        // degrees

  // The trigger is what knocks; without one it flies where it faces.
  void DoToDieAnim(const engine::Transform* trigger);
  // Stops the flight: it stands in its place again.
  void Reset();
  void ShowBody(bool value) { body->SetActive(value); }
  // Vanishes where it is.
  void DoToExist();

  void OnCreated() override { defBodyPos = bodyContent->GetLocalPosition(); }
  void OnDestroyed() override { beHitAnim.Kill(); }

 protected:
  virtual void StartEffects() {}
  virtual void StopEffects() { destroyEffect->Stop(); }

  engine::Ref<engine::ParticleSystem> destroyEffect;

 private:
  void PutBack();

  engine::Ref<engine::Transform> bodyContent;  // moves
  engine::Ref<engine::SceneObject> body;       // turns
  engine::Tween beHitAnim;
  engine::Vector3 defBodyPos{0};

  BOOST_DESCRIBE_CLASS(InteractBarrierAnim, (Component),
                       (yFly, knockDistance, knockDuration, rotation), (destroyEffect),
                       (bodyContent, body))
};

// The same with a crash that is seen from afar.
class InteractCowAnim : public InteractBarrierAnim {
  void StartEffects() override;
  void StopEffects() override;

  engine::Ref<engine::ParticleSystem> impactEffect, crashEffect;

  BOOST_DESCRIBE_CLASS(InteractCowAnim, (InteractBarrierAnim), (), (), (impactEffect, crashEffect))
};

}  // namespace racer::race
