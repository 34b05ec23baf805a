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

// Knows how much room a thing takes, and what else stands there.
class MonoOverlapping : public engine::Component {
 public:
  // All but its own collider; good until the next call.
  std::span<engine::Collider* const> OverlappingObjects();
  engine::Bounds CalculateBounds() const;

 private:
  engine::Vector3 GetCenter() const { return GetTransform().ToWorld(centerOffset); }
  // Between the middle and the centres of the round ends.
  float GetCapsuleReach() const { return capsuleHeight / 2 - capsuleRadius; }

  OverlapShape shape = OverlapShape::Box;
  engine::Vector3 centerOffset{0}, boxSize{1};
  float capsuleRadius = 1, capsuleHeight = 1, sphereRadius = 1;
  std::array<engine::Collider*, 10> found{};

  BOOST_DESCRIBE_CLASS(MonoOverlapping, (Component), (), (),
                       (shape, centerOffset, boxSize, capsuleRadius, capsuleHeight, sphereRadius))
};

// The mark on the ground under what is chosen.
class MonoSelection : public engine::Component {
 public:
  // Whether the thing may stand there.
  void SetColor(bool positive);
  // Lies on the ground, however high the thing is carried.
  void UpdateFitter();

  void OnCreated() override { ShowColor(); }
  void OnEnabled() override;  // grows to its size

 private:
  void ShowColor();

  engine::Ref<engine::SpriteRenderer> face;
  engine::Color negativeColor, positiveColor;
  bool Positive = true;

  BOOST_DESCRIBE_CLASS(MonoSelection, (Component), (), (), (face, negativeColor, positiveColor))
};

// A part of the room, along the axes of the world.
class MonoSpaceArea : public engine::Component {
 public:
  engine::Vector3 GetRandomPoint() const;
  // The nearest point inside; the area turns with its object here.
  engine::Vector3 ResetToBounds(engine::Vector3 point) const;
  // Where something has to stand so that its bounds are inside; objPos is where it stands now.
  engine::Vector3 ResetToBounds(engine::Vector3 objPos, const engine::Bounds& objBounds) const;

 private:
  engine::Vector3 GetCenter() const { return GetTransform().GetPosition() + areaOffset; }

  engine::Vector3 areaSize{1}, areaOffset{0};

  BOOST_DESCRIBE_CLASS(MonoSpaceArea, (Component), (), (), (areaSize, areaOffset))
};

}  // namespace racer::home
