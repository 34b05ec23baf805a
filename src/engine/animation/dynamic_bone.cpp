#include "engine/animation/dynamic_bone.h"

#include "engine/data/templates.h"
#include "engine/loop/time.h"

namespace racer::engine {

RACER_COMPONENT(DynamicBone);

void DynamicBone::OnEnabled() {
  framesSinceTeleport = 0;
  if (!links.empty() || joints.empty() || !body) return;
  links.resize(joints.size());
  place = body->ToLocal(joints[0]->ToWorld(ends[0]));
}

void DynamicBone::OnDisabled() {
  for (std::size_t i = 0; i < links.size(); ++i) {
    if (joints[i] && joints[i]->GetLocalRotation() == links[i].shown) {
      joints[i]->SetLocalRotation(links[i].pose);
    }
    links[i] = {};
  }
}

void DynamicBone::OnLateUpdate() {
  if (links.empty()) return;
  if (Time::Delta() > 0) Swing(Time::Delta());
  for (std::size_t i = 0; i < links.size(); ++i) Bend(i);
}

void DynamicBone::Swing(float seconds) {
  constexpr float Jump = 20;  // meters per second; a greater change of speed is a teleport
  const Vector3 position = body->ToWorld(place), speed = (position - lastPosition) / seconds;
  const Vector3 push = speed - lastSpeed;
  lastPosition = position;
  lastSpeed = speed;
  if (glm::length(push) > Jump) framesSinceTeleport = 0;
  if (++framesSinceTeleport <= 2) {  // a change of speed needs three positions
    for (Link& link : links) link.way = link.speed = Vector3(0);
    return;
  }
  float pace = 2 * Pi * settings->elasticity;
  for (Link& link : links) {
    // Implicit integration, stable even in long frames.
    const float back = pace * pace * seconds;
    link.speed = (link.speed - push * settings->inertia - link.way * back) /
                 (1 + 2 * settings->damping * pace * seconds + back * seconds);
    link.way += link.speed * seconds;
    constexpr float Slower = 0.8f;  // pace of a joint, relative to the joint before it
    pace *= Slower;
  }
}

void DynamicBone::Bend(std::size_t index) {
  Transform& joint = *joints[index];
  Link& link = links[index];
  // Uses the joint's rotation as the pose if a clip has set it. Otherwise, the joint still has the
  // rotation that was set here in the last frame.
  if (joint.GetLocalRotation() != link.shown) link.pose = joint.GetLocalRotation();
  const SceneObject* parent = joint.GetObject().GetParent();
  const glm::mat3 toWorld(parent->GetTransform().GetMatrix());
  const Vector3 end = link.pose * ends[index], along = Normalize(end);
  Vector3 side = glm::inverse(toWorld) * link.way / glm::length(end);
  side -= along * glm::dot(along, side);
  // The further the joint is bent, the harder it is to bend it more.
  const float most = 1 - settings->stiffness;
  side *= settings->blendWeight * most / (most + glm::length(side) + 1e-6f);
  link.shown = Quaternion(along, Normalize(along + side)) * link.pose;
  joint.SetLocalRotation(link.shown);
}

}  // namespace racer::engine
