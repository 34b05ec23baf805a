/*
 * Passes a body's settings, velocities and pushes on to the Bullet body in its BodyState. While
 * that body is null, setters of settings only store the value, velocities read as zero, and new
 * velocities and pushes are dropped. Mass, gravity, the kinematic flag and hinges go through
 * PhysicsWorld::Assemble, while drag is applied directly.
 */
#include "engine/physics/rigid_body.h"

#include "engine/physics/physics_world.h"

namespace racer::engine {

RACER_COMPONENT(RigidBody);
RACER_COMPONENT(Hinge);

RigidBody::RigidBody() : state(std::make_unique<BodyState>()) {}
// Defined here because the header only declares BodyState, and unique_ptr needs the complete type
// to delete it.
RigidBody::~RigidBody() = default;

void RigidBody::OnEnabled() { PhysicsWorld::Instance().Add(*this); }
void RigidBody::OnDisabled() { PhysicsWorld::Instance().Remove(*this); }

void RigidBody::Reassemble() {
  if (state->body) PhysicsWorld::Instance().Assemble(*this);
}

void RigidBody::SetMass(float value) {
  mass = value;
  Reassemble();
}
void RigidBody::SetDrag(float value) {
  drag = value;
  if (state->body) PhysicsWorld::ApplyDrag(*this);
}
void RigidBody::SetAngularDrag(float value) {
  angularDrag = value;
  if (state->body) PhysicsWorld::ApplyDrag(*this);
}
void RigidBody::SetUseGravity(bool value) {
  useGravity = value;
  Reassemble();
}
void RigidBody::SetIsKinematic(bool value) {
  // exchange returns the old value, so setting the same value again does not reassemble the body.
  if (std::exchange(isKinematic, value) != value) Reassemble();
}

Vector3 RigidBody::GetVelocity() const {
  return state->body ? FromBullet(state->body->getLinearVelocity()) : Vector3(0);
}
void RigidBody::SetVelocity(Vector3 value) {
  if (state->body) state->body->setLinearVelocity(ToBullet(value));
}
Vector3 RigidBody::GetAngularVelocity() const {
  return state->body ? FromBullet(state->body->getAngularVelocity()) : Vector3(0);
}
void RigidBody::SetAngularVelocity(Vector3 value) {
  if (state->body) state->body->setAngularVelocity(ToBullet(value));
}
void RigidBody::AddForce(Vector3 force) {
  if (state->body) state->body->applyCentralForce(ToBullet(force));
}
void RigidBody::AddTorque(Vector3 torque) {
  if (state->body) state->body->applyTorque(ToBullet(torque));
}
void RigidBody::AddImpulse(Vector3 impulse) {
  if (state->body) state->body->applyCentralImpulse(ToBullet(impulse));
}
void RigidBody::AddImpulse(Vector3 impulse, Vector3 point) {
  if (!state->body) return;
  // Bullet expects the offset from the center of mass, not a world position. With the center at
  // (1, 0, 0), the point (1, 2, 0) gives the arm (0, 2, 0).
  const btVector3 arm = ToBullet(point) - state->body->getCenterOfMassPosition();
  state->body->applyImpulse(ToBullet(impulse), arm);
}

void Hinge::OnEnabled() { Reattach(); }
void Hinge::OnDisabled() { Reattach(); }
// Serves both enabling and disabling, as Assemble brings the body up to date with its hinge.
// Without a RigidBody on the object, nothing happens.
void Hinge::Reattach() {
  if (RigidBody* body = GetComponent<RigidBody>()) body->Reassemble();
}

}  // namespace racer::engine
