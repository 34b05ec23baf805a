#pragma once

#include "engine/render/mesh.h"
#include "engine/scene/transform.h"

class btCollisionShape;

namespace racer::engine {

class RigidBody;
struct ColliderState;

// A solid shape that bodies collide with and queries find. It is part of the RigidBody on its
// object or the nearest ancestor. Without a RigidBody, the collider is static, but still moves with
// its object. Its sizes are local, so they grow with the object's scale.
class Collider : public Component {
 public:
  Collider();
  ~Collider() override;

  // A trigger blocks nothing and only reports what enters and leaves it; see ContactListener.
  bool IsTrigger() const { return isTrigger; }
  void SetIsTrigger(bool value);
  // 0 does not bounce, 1 bounces back at full speed. Two touching colliders use their average.
  void SetBounciness(float value);
  // Returns the body that the collider is part of, or null.
  RigidBody* GetBody() const;
  // Appends the triangles of its surface in world space, three corners each, clockwise when seen
  // from outside.
  void AddTriangles(std::vector<Vector3>& corners) const;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  friend class PhysicsWorld;
  friend class RigidBody;

  // Returns null if the collider has no shape, for example because its mesh is not set.
  virtual std::shared_ptr<btCollisionShape> MakeShape(Vector3 scale) const = 0;
  virtual Vector3 GetShapeCenter() const { return Vector3(0); }
  // Applies changed settings to the simulation.
  void Rebuild();

 private:
  bool isTrigger = false;
  float bounciness = 0, friction = 0.5f;
  std::unique_ptr<ColliderState> state;

  BOOST_DESCRIBE_CLASS(Collider, (Component), (), (), (isTrigger, bounciness, friction))
};

class BoxCollider : public Collider {
 public:
  Vector3 GetCenter() const { return center; }
  void SetCenter(Vector3 value);
  Vector3 GetSize() const { return size; }
  void SetSize(Vector3 value);

 private:
  std::shared_ptr<btCollisionShape> MakeShape(Vector3 scale) const override;
  Vector3 GetShapeCenter() const override { return center; }

  Vector3 center{0}, size{1};
  BOOST_DESCRIBE_CLASS(BoxCollider, (Collider), (), (), (center, size))
};

class SphereCollider : public Collider {
 public:
  Vector3 GetCenter() const { return center; }
  void SetCenter(Vector3 value);
  void SetRadius(float value);

 private:
  std::shared_ptr<btCollisionShape> MakeShape(Vector3 scale) const override;
  Vector3 GetShapeCenter() const override { return center; }

  Vector3 center{0};
  float radius = 0.5f;
  BOOST_DESCRIBE_CLASS(SphereCollider, (Collider), (), (), (center, radius))
};

// A capsule along the local y axis. Its height includes both round ends.
class CapsuleCollider : public Collider {
 public:
  Vector3 GetCenter() const { return center; }
  void SetCenter(Vector3 value);

 private:
  std::shared_ptr<btCollisionShape> MakeShape(Vector3 scale) const override;
  Vector3 GetShapeCenter() const override { return center; }

  Vector3 center{0};
  float radius = 0.5f, height = 2;
  BOOST_DESCRIBE_CLASS(CapsuleCollider, (Collider), (), (), (center, radius, height))
};

// Returns the shape of a MeshCollider at that scale, or null if the mesh has no triangles. Call it
// on a worker thread for large meshes, because they take longer than a frame.
std::shared_ptr<btCollisionShape> MakeMeshShape(const MeshData& mesh, Vector3 scale = Vector3(1));

// The triangles of a mesh, for ground and scenery. Never part of a body. By default, uses the mesh
// of the MeshRenderer on the same object.
class MeshCollider : public Collider {
 public:
  // Call it again after the mesh's triangles have changed.
  void SetMesh(Ref<Mesh> value);
  // Uses this shape instead of a mesh. The shape must have been made for the object's scale.
  void SetShape(std::shared_ptr<btCollisionShape> value);

 private:
  std::shared_ptr<btCollisionShape> MakeShape(Vector3 scale) const override;

  Ref<Mesh> mesh;
  std::shared_ptr<btCollisionShape> shape;
  BOOST_DESCRIBE_CLASS(MeshCollider, (Collider), (), (), (mesh))
};

}  // namespace racer::engine
