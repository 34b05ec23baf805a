/*
 * Finds out after each step which colliders touch and tells the listeners on both sides. Searches
 * for collisions, for overlaps with triggers and for triggers passed between two steps feed their
 * pairs into Found, which keeps one entry per pair in `touches`. ReportTouches then calls the hook
 * for each entry's state and marks the remaining entries as gone; those that the next step does
 * not find again get their Exit call. It must therefore run once per step, after all searches.
 */
#include "engine/physics/contacts.h"

#include "engine/base/cached_cast.h"
#include "engine/base/failure.h"
#include "engine/physics/physics_world.h"

namespace racer::engine {

SceneObject& Contact::GetOtherObject() const {
  const RigidBody* body = other.GetBody();
  return body ? body->GetObject() : other.GetObject();
}

namespace {

// A collider that moved farther than this between two steps counts as teleported: it has not passed
// through anything.
constexpr float MaxSweepDistance = 5;

// Two colliders without a body both return null, so the extra check of GetBody keeps them from
// passing as parts of one body.
bool BelongTogether(const Collider& a, const Collider& b) {
  return &a == &b || &a.GetObject() == &b.GetObject() ||
         (a.GetBody() && a.GetBody() == b.GetBody());
}

// Triggers are in the world with an empty mask, so the usual filter would reject their pairs;
// needsCollision lets them through. Bullet may hand over a pair in either order, and each index
// belongs to the object on its side.
struct OverlapCallback final : btCollisionWorld::ContactResultCallback {
  std::function<void(Collider&, Vector3)> found;
  const btCollisionObject* searcher;
  bool needsCollision(btBroadphaseProxy*) const override { return true; }
  btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int,
                           int indexA, const btCollisionObjectWrapper* b, int,
                           int indexB) override {
    if (point.getDistance() > 0) return 0;
    const bool isFirst = a->getCollisionObject() == searcher;
    Collider* other = PhysicsWorld::ColliderOf(*(isFirst ? b : a)->getCollisionObject(),
                                               isFirst ? indexB : indexA);
    if (other) found(*other, FromBullet(point.getPositionWorldOnB()));
    return 0;
  }
};

struct PassageCallback final : btCollisionWorld::ConvexResultCallback {
  std::function<void(Collider&, Vector3)> found;
  bool needsCollision(btBroadphaseProxy*) const override { return true; }
  btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool) override {
    const auto* info = result.m_localShapeInfo;
    Collider* other =
        PhysicsWorld::ColliderOf(*result.m_hitCollisionObject, info ? info->m_triangleIndex : 0);
    if (other) found(*other, FromBullet(result.m_hitPointLocal));
    return 1;  // 1 continues the search, to find everything on the way
  }
};

}  // namespace

void PhysicsWorld::FindCollisions() {
  for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
    const btCollisionObject &a = *manifold.getBody0(), &b = *manifold.getBody1();
    if (a.isStaticOrKinematicObject() && b.isStaticOrKinematicObject()) continue;
    for (int j = 0; j < manifold.getNumContacts(); ++j) {
      const btManifoldPoint& point = manifold.getContactPoint(j);
      Collider* first = ColliderOf(a, point.m_index0);
      Collider* second = ColliderOf(b, point.m_index1);
      if (!first || !second) continue;
      // Bullet also reports points shortly before and after a contact. Such a point prolongs an
      // existing contact, but does not start one.
      const bool touches = point.getDistance() <= 0 || point.getAppliedImpulse() > 0;
      if (touches || IsTouching(*first, *second)) {
        Found(*first, *second, false, FromBullet(point.getPositionWorldOnB()),
              FromBullet(point.m_normalWorldOnB));
      }
    }
  }
}

void PhysicsWorld::FindTouching(btCollisionObject& searcher,
                                std::function<void(Collider&, Vector3)> found) {
  OverlapCallback callback;
  callback.searcher = &searcher;
  callback.found = std::move(found);
  world->contactTest(&searcher, callback);
}

// Two overlapping triggers find each other, and one collider may be found at several points; Found
// merges these into one contact.
void PhysicsWorld::FindOverlaps(Collider& trigger) {
  FindTouching(*trigger.state->object, [&](Collider& other, Vector3 point) {
    if (!BelongTogether(trigger, other)) Found(trigger, other, true, point, Vector3(0));
  });
}

// Finds triggers that the collider passed, if it moved farther than its thickness.
void PhysicsWorld::FindSweptTriggers(Collider& moved) {
  ColliderState& state = *moved.state;
  btTransform to = PoseOf(moved), from = to;
  // Stores the new position before the early returns, so that the next sweep starts here even
  // after a teleport. `from` has the current rotation, so only the movement is swept.
  from.setOrigin(ToBullet(std::exchange(state.sweptFrom, FromBullet(to.getOrigin()))));
  const float distance = (to.getOrigin() - from.getOrigin()).length();
  if (distance < 0.01f || distance > MaxSweepDistance || !state.shape->isConvex()) return;
  btVector3 low, high;
  state.shape->getAabb(btTransform::getIdentity(), low, high);
  const btVector3 size = high - low;
  // A box 0.2 thick that moved by 0.1 still overlaps its previous place, so it needs no sweep;
  // after a move of 0.5 it does.
  if (distance < size[size.minAxis()]) return;
  PassageCallback callback;
  callback.found = [&](Collider& other, Vector3 point) {
    if ((moved.isTrigger || other.isTrigger) && !BelongTogether(moved, other)) {
      Found(moved, other, true, point, Vector3(0));
    }
  };
  world->convexSweepTest(static_cast<const btConvexShape*>(state.shape.get()), from, to, callback);
}

// Entries marked as gone count too, because they stand for contacts of the previous step that have
// not been found again yet.
bool PhysicsWorld::IsTouching(const Collider& a, const Collider& b) const {
  return std::ranges::any_of(touches, [&](const Touch& touch) {
    return !touch.isTrigger &&
           ((touch.a == &a && touch.b == &b) || (touch.a == &b && touch.b == &a));
  });
}

// The first point found in a step wins; later ones change nothing. The stored normal points away
// from the entry's `b`, so it is negated when the pair arrives in the opposite order.
void PhysicsWorld::Found(Collider& a, Collider& b, bool isTrigger, Vector3 point, Vector3 normal) {
  for (Touch& touch : touches) {
    const bool isSame = touch.a == &a && touch.b == &b;
    if (!isSame && !(touch.a == &b && touch.b == &a)) continue;
    if (touch.state == Touch::State::Gone) {
      touch.state = Touch::State::Lasting;
      touch.point = point;
      touch.normal = isSame ? normal : -normal;
    }
    return;
  }
  touches.push_back({&a, &b, isTrigger, point, normal});
}

void PhysicsWorld::ReportTouches() {
  struct Hooks {
    Hook collision, trigger;
  };
  // Indexed by Touch::State, so the rows must be in the order of its values.
  static constexpr Hooks hooks[] = {
      {&ContactListener::OnCollisionEnter, &ContactListener::OnTriggerEnter},
      {&ContactListener::OnCollisionStay, &ContactListener::OnTriggerStay},
      {&ContactListener::OnCollisionExit, &ContactListener::OnTriggerExit}};
  for (std::size_t i = 0; i < touches.size(); ++i) {
    const Hooks& chosen = hooks[static_cast<int>(touches[i].state)];
    const Hook hook = touches[i].isTrigger ? chosen.trigger : chosen.collision;
    CallListeners(i, true, hook);
    CallListeners(i, false, hook);
  }
  std::erase_if(touches,
                [](const Touch& touch) { return !touch.a || touch.state == Touch::State::Gone; });
  // Marks all contacts as gone. The next step changes this for the contacts that it finds again.
  for (Touch& touch : touches) touch.state = Touch::State::Gone;
}

void PhysicsWorld::CallListeners(std::size_t index, bool isFirst, Hook hook) {
  const auto callListeners = [&](SceneObject& object) {
    const std::vector<Component*>& components = object.GetAllComponents();
    // Checks the contact and the number of components each time, because a listener may destroy
    // either collider, or other components of its object.
    for (std::size_t i = 0; touches[index].a && i < components.size(); ++i) {
      auto* listener = CachedCast<ContactListener>(components[i]);
      if (!listener || !components[i]->IsActiveAndEnabled()) continue;
      const Touch touch = touches[index];
      // The normal must point away from the other side: if a ball on the ground gets (0, 1, 0),
      // the ground gets (0, -1, 0).
      const Contact contact{isFirst ? *touch.a : *touch.b, isFirst ? *touch.b : *touch.a,
                            touch.point, isFirst ? touch.normal : -touch.normal};
      Guard("contact", [&] { (listener->*hook)(contact); });
    }
  };
  const Collider* own = isFirst ? touches[index].a : touches[index].b;
  if (!own) return;
  // Both are fetched before any listener runs, because a listener may destroy `own`.
  const Ref<SceneObject> object = &own->GetObject();
  const Ref<RigidBody> body = own->GetBody();
  callListeners(*object);
  // If the collider is on the body's own object, a second round would notify the same components
  // twice.
  if (body && &body->GetObject() != object.Get()) callListeners(body->GetObject());
}

// Clears the entries but does not erase them, because this may run inside a listener while
// ReportTouches goes through `touches` by index. ReportTouches makes no more calls for a cleared
// entry and erases it in the end.
void PhysicsWorld::EndContacts(const Collider& collider) {
  for (Touch& touch : touches) {
    if (touch.a == &collider || touch.b == &collider) touch.a = touch.b = nullptr;
  }
}

}  // namespace racer::engine
