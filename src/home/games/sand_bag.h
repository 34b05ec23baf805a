#pragma once

#include <functional>

#include "engine/physics/contacts.h"
#include "engine/physics/rigid_body.h"

namespace racer::home {

// The bag of the boxing game: a body on a hinge. It watches its own swing, tells how high it rises,
// and asks whether it hits the athlete when it comes back.
class SandBag : public engine::Component {
 public:
  std::function<bool()> Checkcollider;          // whether it has hit him
  std::function<void(float)> UpdateForceIndex;  // how high it is

  // Whatever it did before, it swings away with that force.
  void Push(float force, float drag);
  void SetDrag(float drag) { rigidBody->SetDrag(drag); }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  void TrackRise();

  engine::Ref<engine::RigidBody> rigidBody;
  // The rules count in steps of a quarter of a thousandth; this many of them make a metre.
  float heightPerMetre = 0.01f;

  bool colliderReset = false;  // it was away and has not hit the athlete since
  float restY = 0;
  float maxHeight = 0, lastPosY = 0;
  bool upProgress = false;

  BOOST_DESCRIBE_CLASS(SandBag, (Component), (), (), (rigidBody, heightPerMetre))
};

// Where fists can meet the bag; they are triggers as well.
class SandBagCollider : public engine::Component, public engine::ContactListener {
 public:
  std::function<void(engine::Vector3)> trigger;  // gets the fist's place

  void OnTriggerEnter(const engine::Contact& contact) override {
    if (contact.other.IsTrigger() && trigger) trigger(contact.other.GetTransform().GetPosition());
  }

 private:
  BOOST_DESCRIBE_CLASS(SandBagCollider, (Component), (), (), ())
};

}  // namespace racer::home
