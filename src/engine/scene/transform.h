#pragma once

#include "engine/math/math.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

// Position, rotation and scale relative to the parent. Every object has one.
class Transform : public Component {
 public:
  Vector3 GetLocalPosition() const;
  void SetLocalPosition(Vector3 value);
  const Quaternion& GetLocalRotation() const { return localRotation; }
  void SetLocalRotation(const Quaternion& value);
  Vector3 GetLocalEuler() const { return ToEuler(localRotation); }
  void SetLocalEuler(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }
  Vector3 GetLocalScale() const { return localScale; }
  void SetLocalScale(Vector3 value);
  void SetLocalScale(float value) { SetLocalScale(Vector3(value)); }

  Vector3 GetPosition() const { return Vector3(GetMatrix()[3]); }
  void SetPosition(Vector3 value);
  Quaternion GetRotation() const;
  void SetRotation(const Quaternion& value);
  Vector3 GetEuler() const { return ToEuler(GetRotation()); }
  void SetEuler(Vector3 degrees) { SetRotation(FromEuler(degrees)); }
  Vector3 GetWorldScale() const;

  Vector3 GetForward() const { return GetRotation() * Vector3(0, 0, 1); }
  Vector3 GetUp() const { return GetRotation() * Vector3(0, 1, 0); }
  Vector3 GetRight() const { return GetRotation() * Vector3(1, 0, 0); }

  Vector3 ToWorld(Vector3 localPoint) const {
    return Vector3(GetMatrix() * Vector4(localPoint, 1));
  }
  Vector3 ToLocal(Vector3 worldPoint) const;
  // Maps local to world space.
  const Matrix4& GetMatrix() const;
  Matrix4 GetLocalMatrix() const;

  void LookAt(Vector3 point, Vector3 up = {0, 1, 0});
  void Rotate(Vector3 degrees) { SetLocalRotation(localRotation * FromEuler(degrees)); }
  // Sets the local position to 0 and the scale to 1, and removes the rotation.
  void Reset();

  // Grows whenever the position, rotation or scale in world space changes: a cheap test for
  // movement.
  std::uint32_t GetVersion() const;

 protected:
  friend class SceneObject;
  friend class SceneCopy;

  Transform* GetParentTransform() const;
  // Marks the matrices of this transform and all below it as stale.
  void Invalidate();
  // Updates localPosition from the parent's rectangle. Does nothing outside the interface.
  virtual void RefreshPlacement() const {}
  virtual void AcceptLocalPosition(Vector3 value) { localPosition = value; }

  mutable Vector3 localPosition{0};
  Quaternion localRotation{1, 0, 0, 0};
  Vector3 localScale{1};

 private:
  mutable Matrix4 matrix{1};
  mutable bool isStale = true;
  std::uint32_t version = 0;

  BOOST_DESCRIBE_CLASS(Transform, (Component), (), (localPosition, localRotation, localScale), ())
};

}  // namespace racer::engine
