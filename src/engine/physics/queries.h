#pragma once

#include <span>

#include "engine/physics/collider.h"
#include "engine/render/camera.h"

// These functions find colliders, including triggers, by rays and volumes. Changes in this frame
// are already considered. `layers` has a bit for each object layer.
namespace racer::engine {

inline constexpr std::uint32_t AllLayers = ~0u;
inline constexpr float Unlimited = 10'000;

struct RayHit {
  Collider* collider = nullptr;
  Vector3 point{0}, normal{0};
  float distance = 0;
};

// Finds the nearest hit. Returns false if there is none. Allocates nothing.
bool Raycast(const Ray& ray, RayHit& hit, float length = Unlimited,
             std::uint32_t layers = AllLayers);
// The functions below fill the caller's buffer, in no particular order, and return the number of
// entries. If the buffer is full, further results are dropped. Each collider is listed once.
std::size_t RaycastAll(const Ray& ray, std::span<RayHit> hits, float length = Unlimited,
                       std::uint32_t layers = AllLayers);
std::size_t OverlapSphere(Vector3 center, float radius, std::span<Collider*> found,
                          std::uint32_t layers = AllLayers);
// `from` and `to` are the centers of the capsule's round ends.
std::size_t OverlapCapsule(Vector3 from, Vector3 to, float radius, std::span<Collider*> found,
                           std::uint32_t layers = AllLayers);
std::size_t OverlapBox(Vector3 center, Vector3 halfSize, const Quaternion& rotation,
                       std::span<Collider*> found, std::uint32_t layers = AllLayers);

}  // namespace racer::engine
