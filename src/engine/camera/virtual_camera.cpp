/*
 * Computes the view of a virtual camera from its targets and keeps the list of enabled cameras.
 * Advance runs in a fixed order: Follow moves the object, LookAt turns it from the new position,
 * and Frame changes the distance or size for a group. Between calls, `followed` and `turned` hold
 * the damped target, and isFresh makes the first step after enabling jump to the goal.
 */
#include "engine/camera/virtual_camera.h"

#include "engine/camera/target_group.h"
#include "engine/render/camera.h"

namespace racer::engine {

RACER_COMPONENT(VirtualCamera);
RACER_COMPONENT(TargetGroup);

namespace {

std::vector<VirtualCamera*>& Enabled() {
  static std::vector<VirtualCamera*> cameras;
  return cameras;
}

// The share of a distance that is covered after `seconds`: 99% after the damping time.
float Share(float damping, float seconds) {
  // Does not depend on the frame rate: with a damping of 1, a step of 0.5 s covers 90%, and a
  // second one covers 90% of the rest, 99% in all. The limit avoids a division by 0.
  return damping > 0.001f ? 1 - std::pow(0.01f, seconds / damping) : 1;
}

Vector3 Damp(Vector3 distance, Vector3 damping, float seconds) {
  return distance *
         Vector3(Share(damping.x, seconds), Share(damping.y, seconds), Share(damping.z, seconds));
}

// Euler angles from -180 to 180, so that damping takes the shorter way.
Vector3 ShorterAngles(const Quaternion& rotation) {
  Vector3 angles = ToEuler(rotation);
  for (int i = 0; i < 3; ++i) {
    if (angles[i] > 180) angles[i] -= 360;
  }
  return angles;
}

}  // namespace

const std::vector<VirtualCamera*>& VirtualCamera::GetAll() { return Enabled(); }

void VirtualCamera::OnEnabled() {
  isFresh = true;
  Enabled().push_back(this);
}
void VirtualCamera::OnDisabled() { std::erase(Enabled(), this); }

VirtualCamera::View VirtualCamera::Advance(float seconds, const Camera& camera) {
  if (follow) Follow(seconds);
  if (lookAt) {
    // Moves the group's object to its center first, because LookAt and Frame read its position.
    if (auto* group = lookAt->GetComponent<TargetGroup>()) group->Refresh();
    LookAt(seconds);
  }
  isFresh = false;
  View view{GetTransform().GetPosition(), GetTransform().GetRotation(), fieldOfView * zoomScale,
            camera.orthographicSize};
  const TargetGroup* group = lookAt ? lookAt->GetComponent<TargetGroup>() : nullptr;
  if (group) Frame(*group, camera, view);
  // Tilts only the returned view; a tilt of the object could add up from frame to frame.
  view.rotation = view.rotation * FromEuler({tilt, 0, 0});
  return view;
}

void VirtualCamera::Follow(float seconds) {
  const Vector3 goal = follow->GetPosition();
  const Quaternion turn = turnsWithTarget ? follow->GetRotation() : Quaternion(1, 0, 0, 0);
  if (isFresh) {
    followed = goal;
    turned = turn;
  }
  const Vector3 angles = ShorterAngles(glm::inverse(turned) * turn);
  turned = glm::normalize(turned * FromEuler(Damp(angles, angleDamping, seconds)));
  followed += turned * Damp(glm::inverse(turned) * (goal - followed), positionDamping, seconds);
  GetTransform().SetPosition(followed + turned * followOffset);
}

void VirtualCamera::LookAt(float seconds) {
  const Vector3 point = lookAt->GetPosition() + lookAt->GetRotation() * lookAtOffset;
  const Vector3 direction = point - GetTransform().GetPosition();
  if (Normalize(direction) == Vector3(0)) return;
  const Quaternion goal = LookRotation(direction);
  const float share = isFresh ? 1 : Share(lookAtDamping, seconds);
  GetTransform().SetRotation(Slerp(GetTransform().GetRotation(), goal, share));
}

// Moves closer or back until the group fits. An orthographic view is resized instead.
void VirtualCamera::Frame(const TargetGroup& group, const Camera& camera, View& view) {
  const Quaternion toView = glm::inverse(view.rotation);
  // Height over distance at the edge of the group's share. With 40 degrees and a share of 0.8 it
  // is 0.29, so a member with half = 2 and at.z = 1 needs a distance of 2 / 0.29 - 1, about 5.9.
  const float slope = std::tan(view.fieldOfView * Pi / 360) * groupShare;
  const float aspect =
      groupAspect > 0 ? std::min(groupAspect, camera.GetAspect()) : camera.GetAspect();
  float distance = camera.nearPlane, size = 0;
  for (const GroupTarget& member : group.targets) {
    if (!member.target) continue;
    const Vector3 at = toView * (member.target->GetPosition() - lookAt->GetPosition());
    const float half =
        std::max(std::abs(at.y) + member.radius, (std::abs(at.x) + member.radius) / aspect);
    distance = std::max(distance, half / slope - at.z);
    size = std::max(size, half / groupShare);
  }
  if (camera.isOrthographic) {
    if (size > 0) view.orthographicSize = size;
    return;
  }
  view.position = lookAt->GetPosition() - view.rotation * Vector3(0, 0, distance);
  GetTransform().SetPosition(view.position);
}

void TargetGroup::Refresh() {
  Vector3 sum(0);
  float weights = 0;
  for (const GroupTarget& member : targets) {
    if (!member.target) continue;
    sum += member.target->GetPosition() * member.weight;
    weights += member.weight;
  }
  // Without any weight the object stays where it is, which also avoids a division by 0. A target
  // of weight 0 does not move the center, but Frame still counts it.
  if (weights > 0) GetTransform().SetPosition(sum / weights);
}

}  // namespace racer::engine
