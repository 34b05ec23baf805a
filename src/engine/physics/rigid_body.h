#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

struct BodyState;

// A body that falls, is pushed and bounces; the colliders beside and below it are its shape. It
// moves its object in each fixed step; moving the object moves it.
class RigidBody : public Component {
 public:
  RigidBody();
  ~RigidBody() override;

  void SetMass(float value);
  // The share of its speed that it loses in a second, about; may be above 1.
  void SetDrag(float value);
  void SetAngularDrag(float value);
  void SetUseGravity(bool value);
  // A kinematic body is moved by its transform alone; others yield to it.
  bool IsKinematic() const { return isKinematic; }
  void SetIsKinematic(bool value);

  Vector3 GetVelocity() const;
  void SetVelocity(Vector3 value);
  Vector3 GetAngularVelocity() const;  // radians a second
  void SetAngularVelocity(Vector3 value);
  // Force and torque act during the next fixed step; call them in each one for a lasting push.
  void AddForce(Vector3 force);
  void AddTorque(Vector3 torque);
  // A blow: changes the velocity at once by impulse / mass. At a point of the world it also spins.
  void AddImpulse(Vector3 impulse);
  void AddImpulse(Vector3 impulse, Vector3 point);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Hinge;
  friend class PhysicsWorld;
  void Reassemble();

  float mass = 1, drag = 0, angularDrag = 0.05f;
  bool useGravity = true, isKinematic = false;
  std::unique_ptr<BodyState> state;

  BOOST_DESCRIBE_CLASS(RigidBody, (Component), (), (),
                       (mass, drag, angularDrag, useGravity, isKinematic))
};

// Hangs the body beside it on a fixed axle, like a sandbag or a sign. Anchor and axis are local;
// the axle stays where it is in the world when the hinge is enabled.
class Hinge : public Component {
 public:
  Vector3 anchor{0, 1, 0}, axis{0, 0, 1};

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Rehang();

  BOOST_DESCRIBE_CLASS(Hinge, (Component), (anchor, axis), (), ())
};

}  // namespace racer::engine
