#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

struct BodyState;

// A body that falls, bounces and can be pushed. Its shape consists of the colliders on its object
// and the object's descendants. Each fixed step moves the object. If other code moves the object,
// the body follows.
class RigidBody : public Component {
 public:
  RigidBody();
  ~RigidBody() override;

  void SetMass(float value);
  // Sets the approximate fraction of the speed that the body loses per second. May be above 1.
  void SetDrag(float value);
  void SetAngularDrag(float value);
  void SetUseGravity(bool value);
  // A kinematic body is moved only by its transform, and pushes other bodies away.
  bool IsKinematic() const { return isKinematic; }
  void SetIsKinematic(bool value);

  Vector3 GetVelocity() const;
  void SetVelocity(Vector3 value);
  Vector3 GetAngularVelocity() const;  // radians per second
  void SetAngularVelocity(Vector3 value);
  // Force and torque act during the next fixed step only. For a lasting push, call these functions
  // in each step.
  void AddForce(Vector3 force);
  void AddTorque(Vector3 torque);
  // Changes the velocity at once by impulse / mass. If the impulse acts on a point, in world space,
  // it also adds spin.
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

// Hangs its object's RigidBody from a fixed axle, like a sandbag or a sign. Anchor and axis are in
// local space. When the hinge is enabled, the axle is fixed at its current place in the world.
class Hinge : public Component {
 public:
  Vector3 anchor{0, 1, 0}, axis{0, 0, 1};

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Reattach();

  BOOST_DESCRIBE_CLASS(Hinge, (Component), (anchor, axis), (), ())
};

}  // namespace racer::engine
