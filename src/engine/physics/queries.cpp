/*
 * Answers ray and volume queries from Bullet's world. Either kind calls Sync first, so transforms
 * changed earlier in the frame count. A ray runs through a RayCallback, whose subclasses decide in
 * addSingleResult what to keep and how far Bullet goes on searching. A volume becomes a temporary
 * shape on the stack, which Overlap hands to FindTouching. Both filter by layer on the result and
 * write straight into the caller's memory.
 */
#include "engine/physics/queries.h"

#include <glm/gtx/quaternion.hpp>

#include "engine/physics/physics_world.h"

namespace racer::engine {
namespace {

// The mask keeps the shift below 32, since shifting a 32-bit value further is undefined. Layer 2
// tests bit 2, and layer 33 tests bit 1.
bool IsOnLayers(const Collider& collider, std::uint32_t layers) {
  return layers >> (collider.GetObject().GetLayer() & 31) & 1;
}

// For a child of a compound shape that adds no shape info of its own, Bullet passes the child's
// index in m_triangleIndex. Without info, index 0 is used.
Collider* HitCollider(const btCollisionWorld::LocalRayResult& result) {
  const auto* info = result.m_localShapeInfo;
  return PhysicsWorld::ColliderOf(*result.m_collisionObject, info ? info->m_triangleIndex : 0);
}

struct RayCallback : btCollisionWorld::RayResultCallback {
  RayCallback(const Ray& ray, float length, std::uint32_t layers)
      : ray(ray), length(length), layers(layers) {}
  // Turns off Bullet's own group and mask filter; addSingleResult checks the layers instead.
  bool needsCollision(btBroadphaseProxy*) const override { return true; }
  void Cast() {
    PhysicsWorld& physics = PhysicsWorld::Instance();
    physics.Sync();
    const btVector3 from = ToBullet(ray.origin);
    // The direction is normalized so that `length` is in world units. MakeHit relies on this: a
    // hit fraction of 0.2 on a ray of length 50 is a distance of 10.
    physics.GetWorld().rayTest(from, from + ToBullet(Normalize(ray.direction)) * length, *this);
  }
  RayHit MakeHit(Collider& collider, const btCollisionWorld::LocalRayResult& result,
                 bool isWorldNormal) const {
    const btVector3& normal = result.m_hitNormalLocal;
    const float distance = result.m_hitFraction * length;
    return {&collider, ray.origin + Normalize(ray.direction) * distance,
            FromBullet(isWorldNormal
                           ? normal
                           : result.m_collisionObject->getWorldTransform().getBasis() * normal),
            distance};
  }
  const Ray& ray;
  float length;
  std::uint32_t layers;
};

struct NearestCallback final : RayCallback {
  NearestCallback(const Ray& ray, float length, std::uint32_t layers, RayHit& hit)
      : RayCallback(ray, length, layers), hit(hit) {}
  btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool isWorldNormal) override {
    Collider* collider = HitCollider(result);
    // Returning the unchanged fraction keeps the ray's reach, so an ignored collider does not hide
    // those behind it.
    if (!collider || !IsOnLayers(*collider, layers)) return m_closestHitFraction;
    hit = MakeHit(*collider, result, isWorldNormal);
    // hasHit() tests this pointer, so without it Raycast would return false after a hit.
    m_collisionObject = result.m_collisionObject;
    // Shortens the ray to this hit. Bullet then reports only nearer ones, so the last accepted hit
    // is the nearest.
    return m_closestHitFraction = result.m_hitFraction;
  }
  RayHit& hit;
};

struct AllCallback final : RayCallback {
  AllCallback(const Ray& ray, float length, std::uint32_t layers, std::span<RayHit> hits)
      : RayCallback(ray, length, layers), hits(hits) {}
  btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool isWorldNormal) override {
    Collider* collider = HitCollider(result);
    // Returning 1, here and below, keeps the ray at full length, so that colliders behind this one
    // are still reported.
    if (!collider || !IsOnLayers(*collider, layers)) return 1;
    const RayHit hit = MakeHit(*collider, result, isWorldNormal);
    // One collider can be hit several times, for example on several triangles of a mesh. Hits at 8
    // and then 3 leave one entry with 3. As this runs before the size check, listed entries still
    // improve when the buffer is full.
    for (RayHit& earlier : hits.first(count)) {
      if (earlier.collider != collider) continue;
      if (hit.distance < earlier.distance) earlier = hit;
      return 1;
    }
    if (count < hits.size()) hits[count++] = hit;
    return 1;
  }
  std::span<RayHit> hits;
  std::size_t count = 0;
};

std::size_t Overlap(btCollisionShape& shape, const btTransform& pose, std::span<Collider*> found,
                    std::uint32_t layers) {
  PhysicsWorld& physics = PhysicsWorld::Instance();
  physics.Sync();
  btCollisionObject searcher;
  searcher.setCollisionShape(&shape);
  searcher.setWorldTransform(pose);
  std::size_t count = 0;
  physics.FindTouching(searcher, [&](Collider& other, Vector3) {
    // FindTouching reports each contact point, so the same collider may come up repeatedly.
    const auto seen = found.first(count);
    if (IsOnLayers(other, layers) && count < found.size() &&
        std::ranges::find(seen, &other) == seen.end()) {
      found[count++] = &other;
    }
  });
  return count;
}

}  // namespace

// On a miss, `hit` keeps its previous contents.
bool Raycast(const Ray& ray, RayHit& hit, float length, std::uint32_t layers) {
  NearestCallback callback(ray, length, layers, hit);
  callback.Cast();
  return callback.hasHit();
}

std::size_t RaycastAll(const Ray& ray, std::span<RayHit> hits, float length, std::uint32_t layers) {
  AllCallback callback(ray, length, layers, hits);
  callback.Cast();
  return callback.count;
}

std::size_t OverlapSphere(Vector3 center, float radius, std::span<Collider*> found,
                          std::uint32_t layers) {
  btSphereShape shape(radius);
  return Overlap(shape, ToBullet(center, {1, 0, 0, 0}), found, layers);
}

std::size_t OverlapCapsule(Vector3 from, Vector3 to, float radius, std::span<Collider*> found,
                           std::uint32_t layers) {
  // Bullet's capsule stands along Y, and its height excludes the round ends. From (0, 0, 0) to (0,
  // 0, 4), the height is 4, the center (0, 0, 2), and `turn` takes Y to Z. A zero direction has no
  // such turn, so it gets the identity.
  btCapsuleShape shape(radius, glm::length(to - from));
  const Vector3 along = Normalize(to - from);
  const Quaternion turn =
      along == Vector3(0) ? Quaternion(1, 0, 0, 0) : glm::rotation(Vector3(0, 1, 0), along);
  return Overlap(shape, ToBullet((from + to) * 0.5f, turn), found, layers);
}

std::size_t OverlapBox(Vector3 center, Vector3 halfSize, const Quaternion& rotation,
                       std::span<Collider*> found, std::uint32_t layers) {
  btBoxShape shape(ToBullet(halfSize));
  return Overlap(shape, ToBullet(center, rotation), found, layers);
}

}  // namespace racer::engine
