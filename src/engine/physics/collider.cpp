/*
 * Turns collider components into Bullet shapes and keeps the simulation up to date with their
 * settings. An enabled collider is registered with PhysicsWorld, which calls MakeShape with the
 * world scale. The setters store a value and go through Rebuild, which registers the collider
 * anew. AddTriangles does not use the registered shape, but makes one the same way and reads the
 * surface back from it.
 */
#include "engine/physics/collider.h"

#include <BulletCollision/CollisionShapes/btShapeHull.h>

#include "engine/physics/physics_world.h"
#include "engine/render/mesh_renderer.h"

namespace racer::engine {

RACER_COMPONENT(BoxCollider);
RACER_COMPONENT(SphereCollider);
RACER_COMPONENT(CapsuleCollider);
RACER_COMPONENT(MeshCollider);

Collider::Collider() : state(std::make_unique<ColliderState>()) {}
Collider::~Collider() = default;

void Collider::OnEnabled() { PhysicsWorld::Instance().Add(*this); }
void Collider::OnDisabled() { PhysicsWorld::Instance().Remove(*this); }

// Removing the collider also ends its contacts, so those that persist begin again with an Enter
// call. An inactive collider needs nothing, because its settings are read when it is enabled.
void Collider::Rebuild() {
  if (!IsActiveAndEnabled()) return;
  PhysicsWorld::Instance().Remove(*this);
  PhysicsWorld::Instance().Add(*this);
}

void Collider::SetIsTrigger(bool value) {
  if (std::exchange(isTrigger, value) != value) Rebuild();
}
void Collider::SetBounciness(float value) {
  bounciness = value;
  Rebuild();
}
RigidBody* Collider::GetBody() const { return state->body; }

namespace {

struct TriangleCollector final : btTriangleCallback {
  void processTriangle(btVector3* triangle, int, int) override {
    for (int i = 0; i < 3; ++i) corners.push_back(pose * triangle[i]);
  }
  btTransform pose;
  std::vector<btVector3> corners;
};

// btShapeHull samples the shape in a fixed set of directions, so round shapes come out as flat
// facets. Facing is judged from the shape's origin, which must lie inside the hull: corner (0, 0,
// 1) with normal (0, 0, -1) gives -1, so two corners are swapped.
void AddHull(const btConvexShape& shape, TriangleCollector& collector) {
  btShapeHull hull(&shape);
  hull.buildHull(0);
  for (int i = 0; i + 2 < hull.numIndices(); i += 3) {
    std::array<btVector3, 3> t;
    for (std::size_t j = 0; j < 3; ++j) {
      t[j] = hull.getVertexPointer()[hull.getIndexPointer()[static_cast<std::size_t>(i) + j]];
    }
    // Makes the triangle face outward, because the hull's triangles may face either way.
    if ((t[1] - t[0]).cross(t[2] - t[0]).dot(t[0]) < 0) std::swap(t[1], t[2]);
    collector.processTriangle(t.data(), 0, 0);
  }
}

}  // namespace

void Collider::AddTriangles(std::vector<Vector3>& corners) const {
  const auto shape = MakeShape(GetTransform().GetWorldScale());
  if (!shape) return;
  TriangleCollector collector;
  collector.pose = PhysicsWorld::PoseOf(*this);
  if (shape->isConvex()) {
    AddHull(static_cast<const btConvexShape&>(*shape), collector);
  } else {
    const btVector3 everywhere(1e6f, 1e6f, 1e6f);
    static_cast<const btConcaveShape&>(*shape).processAllTriangles(&collector, -everywhere,
                                                                   everywhere);
  }
  for (const btVector3& corner : collector.corners) corners.push_back(FromBullet(corner));
}

void BoxCollider::SetCenter(Vector3 value) {
  center = value;
  Rebuild();
}
void BoxCollider::SetSize(Vector3 value) {
  size = value;
  Rebuild();
}
// Bullet takes half the edge lengths, which must not be negative: size 2 at scale -3 gives 3.
std::shared_ptr<btCollisionShape> BoxCollider::MakeShape(Vector3 scale) const {
  return std::make_unique<btBoxShape>(ToBullet(glm::abs(size * scale) * 0.5f));
}

void SphereCollider::SetCenter(Vector3 value) {
  center = value;
  Rebuild();
}
void SphereCollider::SetRadius(float value) {
  radius = value;
  Rebuild();
}
// A Bullet sphere cannot be stretched, so the largest scale wins: radius 0.5 at scale (1, 2, 3)
// gives 1.5.
std::shared_ptr<btCollisionShape> SphereCollider::MakeShape(Vector3 scale) const {
  return std::make_unique<btSphereShape>(radius * std::max({scale.x, scale.y, scale.z}));
}

void CapsuleCollider::SetCenter(Vector3 value) {
  center = value;
  Rebuild();
}
// btCapsuleShape expects the height without the round ends: radius 0.5 and height 2 leave 1. At
// scale (3, 1, 3), the width is 1.5 and 2 - 3 is raised to 0, which leaves a sphere.
std::shared_ptr<btCollisionShape> CapsuleCollider::MakeShape(Vector3 scale) const {
  const float width = radius * std::max(scale.x, scale.z);
  return std::make_unique<btCapsuleShape>(width, std::max(0.0f, height * scale.y - 2 * width));
}

void MeshCollider::SetMesh(Ref<Mesh> value) {
  mesh = std::move(value);
  Rebuild();
}
void MeshCollider::SetShape(std::shared_ptr<btCollisionShape> value) {
  shape = std::move(value);
  Rebuild();
}

namespace {

// Holds the triangles of a mesh shape, because Bullet does not copy them.
struct Triangles {
  // All parts index the same vertex list, so their indices are joined without an offset. `view`
  // points into both vectors, so they must not change afterwards.
  explicit Triangles(const MeshData& data, Vector3 scale) {
    for (const Vertex& vertex : data.vertices) points.push_back(ToBullet(vertex.position * scale));
    for (const auto& part : data.parts) indices.insert(indices.end(), part.begin(), part.end());
    view = btTriangleIndexVertexArray(static_cast<int>(indices.size() / 3), indices.data(),
                                      3 * sizeof(int), static_cast<int>(points.size()),
                                      &points[0][0], sizeof(btVector3));
  }
  std::vector<btVector3> points;
  std::vector<int> indices;
  btTriangleIndexVertexArray view;
};

// Triangles must stay the first base: it is then built before btBvhTriangleMeshShape reads `view`
// to build its tree, and destroyed after it.
struct MeshShape final : private Triangles, public btBvhTriangleMeshShape {
  MeshShape(const MeshData& data, Vector3 scale)
      : Triangles(data, scale), btBvhTriangleMeshShape(&view, true) {}
};

}  // namespace

std::shared_ptr<btCollisionShape> MakeMeshShape(const MeshData& mesh, Vector3 scale) {
  const bool isSolid =
      std::ranges::any_of(mesh.parts, [](const auto& part) { return part.size() >= 3; });
  return isSolid ? std::make_shared<MeshShape>(mesh, scale) : nullptr;
}

// A shape from SetShape wins over any mesh and ignores `scale`. Next comes the collider's own
// mesh, then the renderer's.
std::shared_ptr<btCollisionShape> MeshCollider::MakeShape(Vector3 scale) const {
  if (shape) return shape;
  const auto* renderer = GetComponent<MeshRenderer>();
  const Ref<Mesh> used = mesh || !renderer ? mesh : renderer->mesh;
  return used ? MakeMeshShape(used->GetData(), scale) : nullptr;
}

}  // namespace racer::engine
