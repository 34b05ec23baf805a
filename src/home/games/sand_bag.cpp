#include "home/games/sand_bag.h"

namespace racer::home {

RACER_COMPONENT(SandBag);
RACER_COMPONENT(SandBagCollider);

void SandBag::OnCreated() { restY = GetTransform().GetLocalPosition().y; }

void SandBag::Push(float force, float drag) {
  SetDrag(drag);
  rigidBody->SetVelocity(engine::Vector3(0));
  rigidBody->SetAngularVelocity(engine::Vector3(0));
  rigidBody->AddForce({force, 0, 0});
}

// Calls Checkcollider when the bag has swung away and is almost back at rest, where x is slightly
// below Border.
void SandBag::OnUpdate() {
  constexpr float Border = -0.25f;
  const float x = GetTransform().GetLocalPosition().x;
  if (x > 0) {
    colliderReset = true;
  } else if (!colliderReset) {
    return;
  }
  if (x < Border) colliderReset = !Checkcollider();
  TrackRise();
}

void SandBag::TrackRise() {
  const float y = (GetTransform().GetLocalPosition().y - restY) * heightPerMetre;
  if (y > lastPosY) upProgress = true;
  lastPosY = y;
  if (!upProgress) return;
  if (y > maxHeight) {
    maxHeight = y;
    UpdateForceIndex(y);
  } else {
    upProgress = false;
    maxHeight = 0;
  }
}

}  // namespace racer::home
