#pragma once

#include "engine/render/mesh.h"
#include "engine/scene/transform.h"

class btCollisionShape;

namespace racer::engine {

class RigidBody;
struct ColliderState;

// A solid shape that bodies bump into and queries find. Below or beside a RigidBody it is a part of
// that body; else it stands where its object does, also when that is moved. Its sizes are local:
// they grow with the object's scale.
class Collider : public Component {
 public:
  Collider();
  ~Collider() override;

  // A trigger lets everything through and only reports who enters and leaves, see ContactListener.
  bool IsTrigger() const { return isTrigger; }
  void SetIsTrigger(bool value);
  // 0 falls dead, 1 springs back as fast as it came; two touching colliders meet halfway.
  void SetBounciness(float value);
  // The body that it is a part of, or null.
  RigidBody* GetBody() const;
  // Appends the corners of its surface in the world, three for each triangle, seen from outside as
  // those of meshes.
  void AddTriangles(std::vector<Vector3>& corners) const;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  friend class PhysicsWorld;
  friend class RigidBody;

  // Null when there is nothing solid yet.
  virtual std::shared_ptr<btCollisionShape> MakeShape(Vector3 scale) const = 0;
  virtual Vector3 GetShapeCenter() const { return Vector3(0); }
  // Takes over a changed setting.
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

// Upright in its own space; the height counts both round ends.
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

// What a MeshCollider of this scale is made of; null without triangles. For a large mesh it takes
// longer than a frame may: make it on a worker then.
std::shared_ptr<btCollisionShape> MakeMeshShape(const MeshData& mesh, Vector3 scale = Vector3(1));

// The triangles of a mesh, for ground and scenery: never a part of a body. Without a mesh of its
// own it takes that of the renderer beside it.
class MeshCollider : public Collider {
 public:
  // Call it again when the mesh's triangles changed.
  void SetMesh(Ref<Mesh> value);
  // Takes this in place of a mesh, at the scale that it was made for.
  void SetShape(std::shared_ptr<btCollisionShape> value);

 private:
  std::shared_ptr<btCollisionShape> MakeShape(Vector3 scale) const override;

  Ref<Mesh> mesh;
  std::shared_ptr<btCollisionShape> shape;
  BOOST_DESCRIBE_CLASS(MeshCollider, (Collider), (), (), (mesh))
};

}  // namespace racer::engine
