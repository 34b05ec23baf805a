/*
 * Answers the room's geometric questions: which furniture an object touches, how much space it
 * takes up, where the ground below it is, and which positions lie inside an area. MonoOverlapping
 * treats its box, capsule or sphere both as a physics query and as world-aligned bounds, and
 * MonoSpaceArea can use such bounds to push an object inside. MonoSelection only displays whether
 * a place is allowed; its caller decides that.
 */
#include "home/room/hub_parts.h"

#include "engine/effects/sprite_renderer.h"
#include "engine/math/random.h"
#include "engine/tween/tween.h"

namespace racer::home {

using engine::Vector3;

RACER_COMPONENT(MonoOverlapping);
RACER_COMPONENT(MonoSelection);
RACER_COMPONENT(MonoSpaceArea);

std::span<engine::Collider* const> MonoOverlapping::OverlappingObjects() {
  const Vector3 center = GetCenter(), up(0, GetCapsuleReach(), 0);
  std::size_t count = 0;
  switch (shape) {
    case OverlapShape::Box:
      count = engine::OverlapBox(center, boxSize / 2.0f, GetTransform().GetRotation(), found,
                                 HubLayers::Furniture);
      break;
    case OverlapShape::Capsule:
      count = engine::OverlapCapsule(center + up, center - up, capsuleRadius, found,
                                     HubLayers::Furniture);
      break;
    case OverlapShape::Sphere:
      count = engine::OverlapSphere(center, sphereRadius, found, HubLayers::Furniture);
      break;
  }
  // The query also finds the object's own collider, which would make every place look occupied.
  // The others move to the front of `found`, and the returned span points into that array of ten,
  // so more overlaps than that are not listed.
  const auto end = std::remove_if(found.begin(), found.begin() + count, [&](const auto* collider) {
    return &collider->GetObject() == &GetObject();
  });
  return {found.begin(), end};
}

engine::Bounds MonoOverlapping::CalculateBounds() const {
  const Vector3 center = GetCenter();
  Vector3 half(0);
  if (shape == OverlapShape::Box) {
    const glm::mat3 turn = glm::mat3_cast(GetTransform().GetRotation());
    // Adds up how far each turned edge reaches along the world's axes. A box of 2 x 1 x 1 turned
    // by 45 degrees about y gets 0.71 + 0.35 = 1.06 for x and z, and 0.5 for y.
    for (int axis = 0; axis < 3; ++axis) half += glm::abs(turn[axis]) * boxSize[axis] / 2.0f;
  } else if (shape == OverlapShape::Capsule) {
    // The round ends add the radius in every direction. Upright, with height 3 and radius 0.5, the
    // reach is 1 and the half size is 0.5, 1.5, 0.5.
    half = glm::abs(GetTransform().GetUp()) * GetCapsuleReach() + capsuleRadius;
  } else {
    half = Vector3(sphereRadius);
  }
  return {center, half};
}

void MonoSelection::OnEnabled() {
  GetTransform().SetLocalScale(0.8f);
  engine::Tween::Scale(*this, 1, 0.15f).SetEase(engine::Ease::OutBack);
}

void MonoSelection::SetColor(bool positive) {
  // Callers may repeat this every frame, as the sprite is touched only on a change. OnCreated
  // shows the initial color, so skipping an equal first value is right.
  if (std::exchange(Positive, positive) != positive) ShowColor();
}

void MonoSelection::ShowColor() { face->color = Positive ? positiveColor : negativeColor; }

void MonoSelection::UpdateFitter() {
  constexpr float Above = 3;
  const Vector3 position = GetTransform().GetPosition();
  engine::RayHit ground;
  // Starts above the mark, so that the ground is found even if the mark has sunk slightly below
  // it. Only the ground layer counts, so furniture in between is ignored; without a hit the mark
  // stays put.
  if (engine::Raycast({position + Vector3(0, Above, 0), {0, -1, 0}}, ground, engine::Unlimited,
                      HubLayers::Ground)) {
    GetTransform().SetPosition(ground.point);
  }
}

Vector3 MonoSpaceArea::GetRandomPoint() const {
  auto& random = engine::Random::Shared();
  const Vector3 share{random.Value(), random.Value(), random.Value()};
  return GetCenter() + areaSize * (share - 0.5f);
}

Vector3 MonoSpaceArea::ResetToBounds(Vector3 point) const {
  const Vector3 half = areaSize / 2.0f;
  return GetTransform().ToWorld(
      glm::clamp(GetTransform().ToLocal(point), areaOffset - half, areaOffset + half));
}

Vector3 MonoSpaceArea::ResetToBounds(Vector3 objPos, const engine::Bounds& objBounds) const {
  const Vector3 center = GetCenter(), half = areaSize / 2.0f;
  // The lower limit is applied last and wins if the object is larger than the area: with an area
  // from 0 to 10 and an extent of 6, the center becomes 6 and the object sticks out at the upper
  // end.
  const Vector3 inside = glm::max(center - half + objBounds.extent,
                                  glm::min(objBounds.center, center + half - objBounds.extent));
  // Moves the object by the shift of its bounds, because its position need not be their center. In
  // an area from 0 to 10, bounds centered at 10.5 with extent 1 go to 9, so the position moves by
  // -1.5.
  return objPos + (inside - objBounds.center);
}

}  // namespace racer::home
