/*
 * Keeps local position, rotation and scale, and derives the world matrix from them only when it is
 * read. The local setters store a changed value and mark the matrices of the transform and its
 * descendants stale. GetMatrix then rebuilds a stale matrix, after its parent's. The setters for
 * world space convert their value to the parent's space and go through the local setters.
 */
#include "engine/scene/transform.h"

#include <glm/gtc/matrix_transform.hpp>

namespace racer::engine {

RACER_COMPONENT(Transform);

Transform* Transform::GetParentTransform() const {
  const SceneObject* parent = GetObject().GetParent();
  return parent ? &parent->GetTransform() : nullptr;
}

// Relies on GetMatrix, which refreshes the ancestors before it marks a transform as fresh, so that
// nothing fresh lies below a stale transform.
void Transform::Invalidate() {
  // Does nothing if the transform is already stale, because then everything below it is stale, too.
  if (isStale) return;
  isStale = true;
  ++version;
  for (SceneObject* child : GetObject().GetChildren()) child->GetTransform().Invalidate();
}

Vector3 Transform::GetLocalPosition() const {
  RefreshPlacement();
  return localPosition;
}

void Transform::SetLocalPosition(Vector3 value) {
  // Compares through the getter, not the field, because the field may be outdated until
  // RefreshPlacement has run.
  if (GetLocalPosition() == value) return;
  AcceptLocalPosition(value);
  Invalidate();
}

// Ignores an unchanged value, because animations keep writing the same values while an object is at
// rest.
void Transform::SetLocalRotation(const Quaternion& value) {
  if (localRotation == value) return;
  localRotation = value;
  Invalidate();
}

void Transform::SetLocalScale(Vector3 value) {
  if (localScale == value) return;
  localScale = value;
  Invalidate();
}

Matrix4 Transform::GetLocalMatrix() const {
  const glm::mat3 turn = glm::mat3_cast(localRotation);
  // Scaling the columns of the rotation applies the scale first, then the rotation, then the
  // translation.
  return Matrix4(Vector4(turn[0] * localScale.x, 0), Vector4(turn[1] * localScale.y, 0),
                 Vector4(turn[2] * localScale.z, 0), Vector4(GetLocalPosition(), 1));
}

const Matrix4& Transform::GetMatrix() const {
  if (isStale) {
    const Transform* parent = GetParentTransform();
    matrix = parent ? parent->GetMatrix() * GetLocalMatrix() : GetLocalMatrix();
    isStale = false;
  }
  return matrix;
}

std::uint32_t Transform::GetVersion() const {
  // Updates the matrix, because Invalidate counts only the first change after an update.
  GetMatrix();
  // Two moves without a read in between raise the number by 1, not 2, so compare versions only for
  // equality.
  return version;
}

Vector3 Transform::ToLocal(Vector3 worldPoint) const {
  return Vector3(glm::inverse(GetMatrix()) * Vector4(worldPoint, 1));
}

void Transform::SetPosition(Vector3 value) {
  const Transform* parent = GetParentTransform();
  SetLocalPosition(parent ? parent->ToLocal(value) : value);
}

Quaternion Transform::GetRotation() const {
  const Transform* parent = GetParentTransform();
  return parent ? parent->GetRotation() * localRotation : localRotation;
}

void Transform::SetRotation(const Quaternion& value) {
  const Transform* parent = GetParentTransform();
  // Cancels the parent's rotation in advance: GetRotation multiplies it back and arrives at
  // `value`.
  SetLocalRotation(parent ? glm::inverse(parent->GetRotation()) * value : value);
}

Vector3 Transform::GetWorldScale() const {
  const Matrix4& m = GetMatrix();
  // The lengths of the axes lose the sign: a scale of -2 is returned as 2.
  return {glm::length(Vector3(m[0])), glm::length(Vector3(m[1])), glm::length(Vector3(m[2]))};
}

void Transform::LookAt(Vector3 point, Vector3 up) {
  const Vector3 direction = point - GetPosition();
  // A point at the object's own position gives no direction, so the rotation stays as it is.
  if (glm::length(direction) > 1e-5f) SetRotation(LookRotation(direction, up));
}

void Transform::Reset() {
  SetLocalPosition(Vector3(0));
  SetLocalRotation(Quaternion(1, 0, 0, 0));
  SetLocalScale(Vector3(1));
}

}  // namespace racer::engine
