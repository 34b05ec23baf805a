/*
 * Mirrors the scene's bodies and colliders in a Bullet world. The fixed phase advances the
 * simulation, writes the new poses to the transforms and reports contacts; the other phase shows
 * the bodies between their last two poses. Both begin with Sync, which moves whatever has a
 * transform version other than the stored one. A solid convex collider below an active body
 * becomes part of the body's shape, while others get a collision object of their own. Assemble
 * builds a body anew when its parts or its scale change.
 */
#include "engine/physics/physics_world.h"

#include <BulletCollision/CollisionDispatch/btManifoldResult.h>

#include "engine/loop/time.h"

namespace racer::engine {

RACER_SYSTEM(PhysicsWorld, Phase::Fixed, Phase::First);

namespace {

// Static colliders collide with bodies only. Triggers collide with nothing; they only detect.
enum Group { Standing = 1, Moving = 2, Trigger = 4 };

btScalar MeetHalfway(btScalar a, btScalar b) { return (a + b) / 2; }
// The average lets a ball with 0.8 bounce with 0.4 on ground with 0, where Bullet's default, the
// product, would give 0.
btScalar MixBounciness(const btCollisionObject* a, const btCollisionObject* b) {
  return MeetHalfway(a->getRestitution(), b->getRestitution());
}
btScalar MixFriction(const btCollisionObject* a, const btCollisionObject* b) {
  return MeetHalfway(a->getFriction(), b->getFriction());
}

// The tolerance grows with the vector, so that rounding does not cause a rebuild: at length 100,
// about 0.01 is allowed.
bool AreAlike(Vector3 a, Vector3 b) { return glm::length(a - b) <= 1e-4f * (1 + glm::length(a)); }

btTransform PoseOf(const Transform& transform) {
  return ToBullet(transform.GetPosition(), glm::normalize(transform.GetRotation()));
}

RigidBody* FindBody(const Collider& collider) {
  RigidBody* body = collider.GetComponentInParent<RigidBody>();
  return body && body->IsActiveAndEnabled() ? body : nullptr;
}

// Converts drag to Bullet's damping. In each step, a body should keep 1 - drag * step of its speed,
// but Bullet keeps pow(1 - damping, step).
btScalar Damping(float drag) {
  // With a step of 0.02 s, for example, drag 2 keeps 0.96 per step and 0.96^50 = 0.13 per second,
  // so the damping is 0.87. A drag above 1 / step counts as a full stop, because pow of a negative
  // number may give NaN.
  const float kept = std::max(0.0f, 1 - drag * Time::FixedStep);
  return 1 - std::pow(kept, 1 / Time::FixedStep);
}

// Bullet allocates more if a scene has more contacts. Its default pools take 5 MB, and filling them
// delays the start.
btDefaultCollisionConstructionInfo GetPoolSizes() {
  btDefaultCollisionConstructionInfo info;
  info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 256;
  return info;
}

}  // namespace

PhysicsWorld::PhysicsWorld() : configuration(GetPoolSizes()) {
  // These callbacks are global in Bullet, so they apply to every world in the process.
  gCalculateCombinedRestitutionCallback = &MixBounciness;
  gCalculateCombinedFrictionCallback = &MixFriction;
  world =
      std::make_unique<btDiscreteDynamicsWorld>(&dispatcher, &broadphase, &solver, &configuration);
  world->setGravity({0, -9.81f, 0});
}

PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::OnPhase(Phase phase) {
  Sync();
  if (phase == Phase::Fixed) {
    Step();
  } else {
    Interpolate();
  }
}

void PhysicsWorld::Step() {
  for (RigidBody* body : bodies) body->state->earlier = body->state->body->getWorldTransform();
  // With 0 substeps, Bullet makes exactly one step of the given length and does not interpolate on
  // its own.
  world->stepSimulation(Time::FixedStep, 0);
  for (RigidBody* body : bodies) {
    if (!body->isKinematic) WritePose(*body, body->state->body->getWorldTransform());
  }
  Sync();  // because triggers may have moved with bodies
  FindCollisions();
  for (Collider* collider : colliders) {
    if (collider->isTrigger) FindOverlaps(*collider);
    FindSweptTriggers(*collider);
  }
  // Listeners run only here, after the loop over `colliders`, because they may enable or destroy
  // colliders and so change that list.
  ReportTouches();
}

btTransform PhysicsWorld::PoseOf(const Collider& collider) {
  const Transform& transform = collider.GetTransform();
  return ToBullet(transform.ToWorld(collider.GetShapeCenter()),
                  glm::normalize(transform.GetRotation()));
}

// A separate collision object points to its collider, but a rigid body points to its RigidBody.
// The children of a compound are in the order of `state.colliders`, so the index picks the part.
// With a single shape, the index does not name a part and is ignored.
Collider* PhysicsWorld::ColliderOf(const btCollisionObject& object, int index) {
  if (!btRigidBody::upcast(&object)) return static_cast<Collider*>(object.getUserPointer());
  const BodyState& state = *static_cast<RigidBody*>(object.getUserPointer())->state;
  if (state.colliders.empty()) return nullptr;
  const bool isPart = state.compound && index >= 0;
  return state.colliders[isPart ? static_cast<std::size_t>(index) : 0];
}

void PhysicsWorld::Add(Collider& collider) {
  ColliderState& state = *collider.state;
  state.scale = collider.GetTransform().GetWorldScale();
  state.shape = collider.MakeShape(state.scale);
  if (!state.shape) return;
  colliders.push_back(&collider);
  state.sweptFrom = FromBullet(PoseOf(collider).getOrigin());
  state.body = FindBody(collider);
  if (state.body && !collider.isTrigger && state.shape->isConvex()) {
    Assemble(*state.body);
    return;
  }
  state.object = std::make_unique<btCollisionObject>();
  state.object->setCollisionShape(state.shape.get());
  state.object->setUserPointer(&collider);
  state.object->setRestitution(collider.bounciness);
  state.object->setFriction(collider.friction);
  state.object->setWorldTransform(PoseOf(collider));
  state.version = collider.GetTransform().GetVersion();
  if (collider.isTrigger) {
    state.object->setCollisionFlags(btCollisionObject::CF_NO_CONTACT_RESPONSE);
    world->addCollisionObject(state.object.get(), Trigger, 0);
  } else {
    world->addCollisionObject(state.object.get(), Standing, Moving);
  }
}

// The list is updated before Assemble, so that the body is rebuilt without this collider. The
// shape is released last, because the body or object refers to it until then.
void PhysicsWorld::Remove(Collider& collider) {
  ColliderState& state = *collider.state;
  if (!state.shape) return;
  std::erase(colliders, &collider);
  EndContacts(collider);
  if (state.object) {
    world->removeCollisionObject(state.object.get());
    state.object.reset();
  } else if (state.body) {
    Assemble(*state.body);
  }
  state.body = nullptr;
  state.shape.reset();
}

void PhysicsWorld::Add(RigidBody& body) {
  btRigidBody::btRigidBodyConstructionInfo info(0, nullptr, nullptr);
  info.m_startWorldTransform = engine::PoseOf(body.GetTransform());
  body.state->body = std::make_unique<btRigidBody>(info);
  body.state->body->setUserPointer(&body);
  // Place does not wake a body, so one that Bullet had put to sleep would not react after its
  // transform was moved.
  body.state->body->setActivationState(DISABLE_DEACTIVATION);
  bodies.push_back(&body);
  Assemble(body);
  // Rebuilds colliders that were enabled before the body, because they have been static until now.
  for (Collider* collider : body.GetComponentsInChildren<Collider>()) {
    if (collider->state->shape && FindBody(*collider) == &body) collider->Rebuild();
  }
}

void PhysicsWorld::Remove(RigidBody& body) {
  std::erase(bodies, &body);
  BodyState& state = *body.state;
  RemoveFromWorld(state);
  for (Collider* collider : colliders) {
    if (collider->state->body != &body) continue;
    // Without this link, Remove inside Rebuild does not assemble the body that is going away.
    // Colliders without an object of their own are collected, because they have to become static
    // or join another body.
    collider->state->body = nullptr;
    if (!collider->state->object) state.colliders.push_back(collider);
  }
  state.body.reset();
  for (Collider* collider : std::exchange(state.colliders, {})) {
    if (collider->GetObject().IsActiveInHierarchy()) collider->Rebuild();
  }
}

void PhysicsWorld::RemoveFromWorld(BodyState& state) {
  if (state.hinge) world->removeConstraint(state.hinge.get());
  state.hinge.reset();
  world->removeRigidBody(state.body.get());
  state.colliders.clear();
}

void PhysicsWorld::Assemble(RigidBody& body) {
  BodyState& state = *body.state;
  RemoveFromWorld(state);
  for (Collider* collider : colliders) {
    if (collider->state->body == &body && !collider->state->object) {
      state.colliders.push_back(collider);
    }
  }
  const btTransform objectPose = engine::PoseOf(body.GetTransform());
  state.body->setCollisionShape(&MakeShape(state, objectPose));
  state.body->setWorldTransform(objectPose * state.frame);
  state.body->setInterpolationWorldTransform(objectPose * state.frame);
  state.earlier = objectPose * state.frame;
  state.scale = body.GetTransform().GetWorldScale();
  state.version = body.GetTransform().GetVersion();
  // addRigidBody gives the body the world's gravity depending on its mass and flags, so these must
  // be set before.
  ApplySettings(body);
  world->addRigidBody(state.body.get(), Moving, Standing | Moving);
  AttachHinge(body);
}

// Returns the body's shape relative to its center of mass, because Bullet uses that point as the
// origin of a body.
btCollisionShape& PhysicsWorld::MakeShape(BodyState& state, const btTransform& objectPose) {
  // A single shape is used directly, and the frame takes over the collider's rotation too. With
  // several, the plain average of their centers serves as the center of mass: centers at x = 1 and
  // x = 3 put the frame at 2 and the parts at -1 and 1. Without colliders, the body gets an empty
  // compound at the object's origin.
  state.compound.reset();
  state.frame.setIdentity();
  if (state.colliders.size() == 1) {
    state.frame = objectPose.inverse() * PoseOf(*state.colliders[0]);
    return *state.colliders[0]->state->shape;
  }
  btVector3 center(0, 0, 0);
  for (const Collider* collider : state.colliders) center += PoseOf(*collider).getOrigin();
  if (!state.colliders.empty()) {
    center /= static_cast<btScalar>(state.colliders.size());
    state.frame.setOrigin(objectPose.inverse() * center);
  }
  state.compound = std::make_unique<btCompoundShape>(false);
  const btTransform toBody = (objectPose * state.frame).inverse();
  for (Collider* collider : state.colliders) {
    state.compound->addChildShape(toBody * PoseOf(*collider), collider->state->shape.get());
  }
  return *state.compound;
}

void PhysicsWorld::ApplySettings(RigidBody& owner) {
  BodyState& state = *owner.state;
  btRigidBody& body = *state.body;
  btVector3 inertia(0, 0, 0);
  if (!owner.isKinematic) {
    body.getCollisionShape()->calculateLocalInertia(owner.mass, inertia);
    body.setMassProps(owner.mass, inertia);
    body.setCollisionFlags(0);
  } else {
    body.setMassProps(0, inertia);
    body.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
    body.setLinearVelocity({0, 0, 0});
    body.setAngularVelocity({0, 0, 0});
  }
  body.updateInertiaTensor();
  body.setFlags(owner.useGravity ? 0 : BT_DISABLE_WORLD_GRAVITY);
  // The flag only stops the world from setting its gravity; a value set earlier would stay.
  if (!owner.useGravity) body.setGravity({0, 0, 0});
  ApplyDrag(owner);

  float bounciness = 0, friction = 0;
  for (const Collider* collider : state.colliders) {
    bounciness = std::max(bounciness, collider->bounciness);
    friction = std::max(friction, collider->friction);
  }
  body.setRestitution(bounciness);
  body.setFriction(friction);
  if (state.colliders.size() == 1) {
    // Turns on continuous collision detection, so that a small fast body does not pass through a
    // thin wall within one step.
    btVector3 middle;
    btScalar radius;
    body.getCollisionShape()->getBoundingSphere(middle, radius);
    // With a radius of 0.5, a body that moves more than 0.5 in one step is swept with a sphere of
    // radius 0.25.
    body.setCcdMotionThreshold(radius);
    body.setCcdSweptSphereRadius(radius / 2);
  }
}

void PhysicsWorld::ApplyDrag(RigidBody& body) {
  body.state->body->setDamping(Damping(body.drag), Damping(body.angularDrag));
}

void PhysicsWorld::AttachHinge(RigidBody& body) {
  const Hinge* hinge = body.GetComponent<Hinge>();
  if (!hinge || !hinge->IsActiveAndEnabled()) return;
  BodyState& state = *body.state;
  const btTransform toBody = state.frame.inverse();
  // With only one body, the hinge holds it to a fixed place in the world, taken from its current
  // pose, which must be set before. The anchor becomes relative to the center of mass: with the
  // frame at (0, 2, 0), anchor (0, 3, 0) becomes (0, 1, 0) at scale 1. The axis is a direction, so
  // it is only rotated.
  state.hinge = std::make_unique<btHingeConstraint>(
      *state.body, toBody * ToBullet(hinge->anchor * state.scale),
      toBody.getBasis() * ToBullet(Normalize(hinge->axis)), true);
  world->addConstraint(state.hinge.get());
}

void PhysicsWorld::Sync() {
  for (std::size_t i = 0; i < colliders.size(); ++i) {
    ColliderState& state = *colliders[i]->state;
    if (state.object && state.version != colliders[i]->GetTransform().GetVersion()) {
      Place(*colliders[i]);
    }
  }
  for (RigidBody* body : bodies) {
    if (body->state->version != body->GetTransform().GetVersion()) Place(*body);
  }
}

void PhysicsWorld::Place(Collider& collider) {
  ColliderState& state = *collider.state;
  state.version = collider.GetTransform().GetVersion();
  if (!AreAlike(state.scale, collider.GetTransform().GetWorldScale())) {
    state.scale = collider.GetTransform().GetWorldScale();
    state.shape = collider.MakeShape(state.scale);
    state.object->setCollisionShape(state.shape.get());
  }
  state.object->setWorldTransform(PoseOf(collider));
  // Searches between steps read this box, so it cannot wait for the next step.
  world->updateSingleAabb(state.object.get());
}

void PhysicsWorld::Place(RigidBody& body) {
  BodyState& state = *body.state;
  state.version = body.GetTransform().GetVersion();
  if (!AreAlike(state.scale, body.GetTransform().GetWorldScale())) {
    // Parts have no object of their own, so Sync does not place them; their shapes have to be
    // renewed here.
    for (Collider* collider : state.colliders) {
      collider->state->scale = collider->GetTransform().GetWorldScale();
      collider->state->shape = collider->MakeShape(collider->state->scale);
    }
    Assemble(body);
    return;
  }
  const btTransform pose = engine::PoseOf(body.GetTransform()) * state.frame;
  state.body->setWorldTransform(pose);
  // Bullet derives a kinematic body's velocity from the way between this pose and the new one.
  // Setting it here would make a moving platform seem to stand still.
  if (!body.isKinematic) state.body->setInterpolationWorldTransform(pose);
  state.earlier = pose;
  world->updateSingleAabb(state.body.get());
}

// Stores the version that this write causes. Otherwise, Sync would take it for a move from outside
// and set Bullet's body to, for example, an interpolated pose.
void PhysicsWorld::WritePose(RigidBody& body, const btTransform& pose) {
  const btTransform objectPose = pose * body.state->frame.inverse();
  Transform& transform = body.GetTransform();
  transform.SetPosition(FromBullet(objectPose.getOrigin()));
  transform.SetRotation(FromBullet(objectPose.getRotation()));
  body.state->version = transform.GetVersion();
}

// Places the bodies between their last two poses, because frames fall between two steps.
void PhysicsWorld::Interpolate() {
  const float fraction = Time::FixedFraction();
  for (RigidBody* body : bodies) {
    const btTransform &from = body->state->earlier, &to = body->state->body->getWorldTransform();
    if (body->isKinematic || from == to) continue;
    btTransform between;
    // At a fraction of 0.25, a body that went from x = 1 to x = 2 is shown at 1.25. Bullet keeps
    // it at 2, where the next step continues.
    between.setOrigin(from.getOrigin().lerp(to.getOrigin(), fraction));
    between.setRotation(from.getRotation().slerp(to.getRotation(), fraction));
    WritePose(*body, between);
  }
}

}  // namespace racer::engine
