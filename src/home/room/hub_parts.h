#pragma once

#include <array>

#include "engine/physics/queries.h"
#include "engine/render/mesh.h"
#include "home/room/hub_layers.h"

namespace racer::engine {
class SpriteRenderer;
}

namespace racer::home {

enum class OverlapShape { Box, Capsule, Sphere };
BOOST_DESCRIBE_ENUM(OverlapShape, Box, Capsule, Sphere)

// Defines the space that an object takes up, and finds what else is there.
class MonoOverlapping : public engine::Component {
 public:
  // Returns overlapping furniture and walls, except the object itself. Valid until the next call.
  std::span<engine::Collider* const> OverlappingObjects();
  engine::Bounds CalculateBounds() const;

 private:
  engine::Vector3 GetCenter() const { return GetTransform().ToWorld(centerOffset); }
  // Returns the distance from the capsule's center to the centers of its round ends.
  float GetCapsuleReach() const { return capsuleHeight / 2 - capsuleRadius; }

  OverlapShape shape = OverlapShape::Box;
  engine::Vector3 centerOffset{0}, boxSize{1};
  float capsuleRadius = 1, capsuleHeight = 1, sphereRadius = 1;
  std::array<engine::Collider*, 10> found{};

  BOOST_DESCRIBE_CLASS(MonoOverlapping, (Component), (), (),
                       (shape, centerOffset, boxSize, capsuleRadius, capsuleHeight, sphereRadius))
};

// The mark on the ground below a selected object.
class MonoSelection : public engine::Component {
 public:
  // `positive` means that the object may be put there.
  void SetColor(bool positive);
  // Keeps the mark on the ground, however high the object is held.
  void UpdateFitter();

  void OnCreated() override { ShowColor(); }
  void OnEnabled() override;  // grows to its full size

 private:
  void ShowColor();

  engine::Ref<engine::SpriteRenderer> face;
  engine::Color negativeColor, positiveColor;
  bool Positive = true;

  BOOST_DESCRIBE_CLASS(MonoSelection, (Component), (), (), (face, negativeColor, positiveColor))
};

// A part of the room, aligned to the world's axes.
class MonoSpaceArea : public engine::Component {
 public:
  engine::Vector3 GetRandomPoint() const;
  // Returns the point in the area that is nearest to `point`. Unlike the other methods, this one
  // rotates the area with its object.
  engine::Vector3 ResetToBounds(engine::Vector3 point) const;
  // Returns where an object must be so that its bounds are inside. `objPos` is its current
  // position.
  engine::Vector3 ResetToBounds(engine::Vector3 objPos, const engine::Bounds& objBounds) const;

 private:
  engine::Vector3 GetCenter() const { return GetTransform().GetPosition() + areaOffset; }

  engine::Vector3 areaSize{1}, areaOffset{0};

  BOOST_DESCRIBE_CLASS(MonoSpaceArea, (Component), (), (), (areaSize, areaOffset))
};

}  // namespace racer::home
