/*
 * Keeps the list of enabled cameras and converts between world and pixel positions.
 * WorldToViewport and WorldToScreen use the view and projection matrices. ScreenToWorld undoes the
 * same mapping from the field of view, size and shift without inverting a matrix, so a change to
 * GetProjection must be repeated there.
 */
#include "engine/render/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/loop/engine.h"

namespace racer::engine {

RACER_COMPONENT(Camera);

namespace {

std::vector<Camera*>& Cameras() {
  static std::vector<Camera*> cameras;
  return cameras;
}

}  // namespace

// Returns the live list, so enabling or disabling a camera while looping over it invalidates the
// loop.
const std::vector<Camera*>& Camera::GetAll() {
  // Sorts the cameras in each call, because depths may change at any time. Cameras of equal depth
  // keep the order in which they were enabled.
  auto& all = Cameras();
  for (std::size_t i = 1; i < all.size(); ++i) {
    for (std::size_t j = i; j > 0 && all[j]->depth < all[j - 1]->depth; --j) {
      std::swap(all[j], all[j - 1]);
    }
  }
  return all;
}

void Camera::OnEnabled() { Cameras().push_back(this); }
void Camera::OnDisabled() { std::erase(Cameras(), this); }

Vector2 Camera::GetPixelSize() const {
  return target ? target->GetSize() : Engine::Instance().GetHost().GetScreenSize();
}

float Camera::GetAspect() const {
  const Vector2 size = GetPixelSize();
  return size.x / std::max(size.y, 1.0f);
}

float Camera::GetPixelsPerMeter(float distance) const {
  // The height in world units visible at that distance. With 60 degrees at distance 10 it is about
  // 11.5, so 1080 pixels give about 94 per meter. The lower limit below avoids dividing by zero at
  // distance 0.
  const float seen =
      2 * (isOrthographic ? orthographicSize : distance * std::tan(glm::radians(fieldOfView) / 2));
  return GetPixelSize().y / std::max(seen, 0.001f);
}

Matrix4 Camera::GetView() const {
  // The scale of the object and its ancestors has no effect.
  const Matrix4 turn = glm::mat4_cast(glm::conjugate(GetTransform().GetRotation()));
  // Moves the point first, then turns it, because translate multiplies on the right.
  return glm::translate(turn, -GetTransform().GetPosition());
}

Matrix4 Camera::GetProjection() const {
  if (isOrthographic) {
    const float width = orthographicSize * GetAspect();
    return glm::ortho(-width, width, -orthographicSize, orthographicSize, nearPlane, farPlane);
  }
  Matrix4 lens = glm::perspective(glm::radians(fieldOfView), GetAspect(), nearPlane, farPlane);
  // This entry is multiplied by the depth, which the division by w cancels, so the shift is equal
  // at all distances.
  lens[2][1] = lensShift;
  return lens;
}

Vector3 Camera::WorldToViewport(Vector3 world) const {
  const Vector4 seen = GetView() * Vector4(world, 1);
  const Vector4 clip = GetProjection() * seen;
  // Avoids dividing by zero for points in the camera's own plane.
  const float w = clip.w == 0 ? 1 : clip.w;
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::WorldToScreen(Vector3 world) const {
  return WorldToViewport(world) * Vector3(GetPixelSize(), 1);
}

Vector3 Camera::ScreenToWorld(Vector3 screen) const {
  // Maps pixels to the range -1 to 1: x = 1440 of 1920 becomes 0.5.
  const Vector2 place = Vector2(screen) / GetPixelSize() * 2.0f - 1.0f;
  const float halfHeight =
      isOrthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * screen.z;
  const float shift = isOrthographic ? 0 : lensShift;
  const Vector3 seen(place.x * halfHeight * GetAspect(), (place.y - shift) * halfHeight, screen.z);
  return GetTransform().GetPosition() + GetTransform().GetRotation() * seen;
}

Ray Camera::ScreenToRay(Vector2 screen) const {
  // Two points at different depths give the direction for both projections. Distances along the
  // ray count from the near plane, not from the camera.
  const Vector3 origin = ScreenToWorld({screen, nearPlane});
  return {origin, glm::normalize(ScreenToWorld({screen, nearPlane + 1}) - origin)};
}

}  // namespace racer::engine
