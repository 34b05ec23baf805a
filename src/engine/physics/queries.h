#pragma once

#include <span>

#include "engine/physics/collider.h"
#include "engine/render/camera.h"

// What is where in the world of colliders, triggers included. All see objects where they stand now,
// also when they were moved or activated in this frame. Layers are masks with a bit for each object
// layer.
namespace racer::engine {

inline constexpr std::uint32_t AllLayers = ~0u;
inline constexpr float Unlimited = 10'000;

struct RayHit {
  Collider* collider = nullptr;
  Vector3 point{0}, normal{0};
  float distance = 0;
};

// The nearest hit; false when there is none. Allocates nothing.
bool Raycast(const Ray& ray, RayHit& hit, float length = Unlimited,
             std::uint32_t layers = AllLayers);
// These fill the caller's buffer, in no promised order, and return how many they found; the rest is
// left out when it is full. Each collider counts once.
std::size_t RaycastAll(const Ray& ray, std::span<RayHit> hits, float length = Unlimited,
                       std::uint32_t layers = AllLayers);
std::size_t OverlapSphere(Vector3 center, float radius, std::span<Collider*> found,
                          std::uint32_t layers = AllLayers);
// Between the centres of its round ends.
std::size_t OverlapCapsule(Vector3 from, Vector3 to, float radius, std::span<Collider*> found,
                           std::uint32_t layers = AllLayers);
std::size_t OverlapBox(Vector3 center, Vector3 halfSize, const Quaternion& rotation,
                       std::span<Collider*> found, std::uint32_t layers = AllLayers);

}  // namespace racer::engine
