#pragma once

#include <functional>

#include "engine/physics/contacts.h"
#include "engine/physics/rigid_body.h"

namespace racer::home {

// The punching bag, a body on a hinge. Reports how high it swings, and asks whether it hits the
// athlete when it comes back.
class SandBag : public engine::Component {
 public:
  std::function<bool()> Checkcollider;          // whether the bag has hit the athlete
  std::function<void(float)> UpdateForceIndex;  // gets the height of the swing

  // Stops the current swing and pushes the bag with that force.
  void Push(float force, float drag);
  void SetDrag(float drag) { rigidBody->SetDrag(drag); }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  void TrackRise();

  engine::Ref<engine::RigidBody> rigidBody;
  // UpdateForceIndex gets the height in meters multiplied by this.
  float heightPerMetre = 0.01f;

  bool colliderReset = false;  // the bag has swung away and not hit the athlete since
  float restY = 0;
  float maxHeight = 0, lastPosY = 0;
  bool upProgress = false;

  BOOST_DESCRIBE_CLASS(SandBag, (Component), (), (), (rigidBody, heightPerMetre))
};

// The part of the bag that fists can hit. Fists are triggers, too.
class SandBagCollider : public engine::Component, public engine::ContactListener {
 public:
  std::function<void(engine::Vector3)> trigger;  // gets the fist's position

  void OnTriggerEnter(const engine::Contact& contact) override {
    if (contact.other.IsTrigger() && trigger) trigger(contact.other.GetTransform().GetPosition());
  }

 private:
  BOOST_DESCRIBE_CLASS(SandBagCollider, (Component), (), (), ())
};

}  // namespace racer::home
