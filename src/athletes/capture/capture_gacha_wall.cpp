/*
 * Pushes bodies off the machine's glass while the walls are enabled. Both new and lasting contacts
 * add an impulse, with a random strength between the limits that the control sets on all of its
 * walls at once.
 */
#include "athletes/capture/capture_gacha_wall.h"

#include "engine/math/random.h"
#include "engine/physics/rigid_body.h"

namespace racer::athletes {

RACER_COMPONENT(CaptureGachaWall);
RACER_COMPONENT(CaptureGachaWallControl);

float CaptureGachaWall::ForceAmount() const {
  return engine::Random::Shared().Range(ForceAmountMin, ForceAmountMax);
}

void CaptureGachaWall::Push(const engine::Contact& contact) const {
  engine::RigidBody* body = contact.other.GetBody();
  // The contact's normal points to the wall.
  if (TriggerEnable && body) body->AddImpulse(-contact.normal * ForceAmount(), contact.point);
}

void CaptureGachaWallControl::OnCreated() {
  for (engine::BoxCollider* box : wallRoot->GetComponentsInChildren<engine::BoxCollider>()) {
    wallList.emplace_back(&box->GetObject().AddComponent<CaptureGachaWall>());
  }
}

void CaptureGachaWallControl::Set(bool enable, float min, float max) {
  for (const auto& wall : wallList) {
    wall->TriggerEnable = enable;
    wall->ForceAmountMin = min;
    wall->ForceAmountMax = max;
  }
}

}  // namespace racer::athletes
