#pragma once

#include <btBulletDynamicsCommon.h>

#include "engine/loop/system.h"
#include "engine/physics/contacts.h"
#include "engine/physics/rigid_body.h"

namespace racer::engine {

// The state of a collider in Bullet's simulation.
struct ColliderState {
  std::shared_ptr<btCollisionShape> shape;    // null while the collider is not simulated
  std::unique_ptr<btCollisionObject> object;  // null if the shape is part of a body
  RigidBody* body = nullptr;
  Vector3 scale{1};
  std::uint32_t version = 0;  // version of the transform at the last update
  Vector3 sweptFrom{0};       // position at the last search for passed triggers
};

struct BodyState {
  std::unique_ptr<btCompoundShape> compound;  // null if a single collider is the whole shape
  std::unique_ptr<btRigidBody> body;
  std::unique_ptr<btHingeConstraint> hinge;
  std::vector<Collider*> colliders;
  btTransform frame;    // pose of the center of mass, in the object's space without its scale
  btTransform earlier;  // pose one fixed step ago
  Vector3 scale{1};
  std::uint32_t version = 0;
};

inline btVector3 ToBullet(Vector3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform ToBullet(Vector3 position, const Quaternion& rotation) {
  return btTransform(ToBullet(rotation), ToBullet(position));
}
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quaternion FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

// Runs the physics simulation, keeps bodies and transforms in sync, and reports contacts.
class PhysicsWorld final : public SystemOf<PhysicsWorld> {
 public:
  PhysicsWorld();
  ~PhysicsWorld() override;

  void OnPhase(Phase phase) override;

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Add(RigidBody& body);
  void Remove(RigidBody& body);
  // Updates the simulated body after its colliders, settings or hinge have changed. It keeps its
  // velocity.
  void Assemble(RigidBody& body);

  // Moves the bodies and colliders whose transforms have changed since the last call.
  void Sync();
  btDiscreteDynamicsWorld& GetWorld() { return *world; }
  // Calls `found` for each point where a collider touches the object, which need not be in the
  // world.
  void FindTouching(btCollisionObject& searcher, std::function<void(Collider&, Vector3)> found);
  static void ApplyDrag(RigidBody& body);
  static btTransform PoseOf(const Collider& collider);
  // Returns the collider of a simulated object. If the object is a body with several colliders,
  // `index` selects the collider.
  static Collider* ColliderOf(const btCollisionObject& object, int index);

 private:
  struct Touch {
    Collider* a;
    Collider* b;
    bool isTrigger;
    Vector3 point, normal;  // the normal points from b to a
    enum class State { New, Lasting, Gone } state = State::New;
  };
  using Hook = void (ContactListener::*)(const Contact&);

  void RemoveFromWorld(BodyState& state);
  btCollisionShape& MakeShape(BodyState& state, const btTransform& objectPose);
  static void ApplySettings(RigidBody& body);
  void AttachHinge(RigidBody& body);

  void Step();
  void Place(Collider& collider);
  void Place(RigidBody& body);
  void WritePose(RigidBody& body, const btTransform& pose);
  void Interpolate();

  void FindCollisions();
  void FindOverlaps(Collider& trigger);
  void FindSweptTriggers(Collider& moved);
  bool IsTouching(const Collider& a, const Collider& b) const;
  void Found(Collider& a, Collider& b, bool isTrigger, Vector3 point, Vector3 normal);
  void ReportTouches();
  void CallListeners(std::size_t index, bool isFirst, Hook hook);
  void EndContacts(const Collider& collider);

  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btSequentialImpulseConstraintSolver solver;
  std::unique_ptr<btDiscreteDynamicsWorld> world;
  std::vector<Collider*> colliders;
  std::vector<RigidBody*> bodies;
  std::vector<Touch> touches;
};

}  // namespace racer::engine
