#pragma once

#include <optional>

#include "engine/scene/transform.h"
#include "engine/task/task.h"

namespace racer::engine {

// The navigation mesh of a room. It covers the flat parts of all solid colliders on this object and
// its descendants, except close to walls and furniture. Agents use the surface that was enabled
// last.
class WalkSurface : public Component {
 public:
  // The size of an agent. Steps higher than highestStep and slopes steeper than steepestSlope
  // degrees are obstacles.
  float agentRadius = 0.3f, agentHeight = 1.5f;
  float highestStep = 0.2f, steepestSlope = 45;

  WalkSurface();
  ~WalkSurface() override;
  // Returns the surface that agents use, or null.
  static WalkSurface* Current();

  // Builds the surface. Call it again after the room has changed. Most of this is done on a worker
  // thread, while the old surface stays in use. A newer call replaces an unfinished one.
  Task<> Build();
  bool IsBuilt() const { return mesh != nullptr; }
  // Returns the nearest walkable point within `distance`.
  std::optional<Vector3> FindNearest(Vector3 point, float distance) const;
  // Returns the corners of the shortest path, including the end. The path ends as close to `to` as
  // possible. It is empty if either point is too far from the surface.
  std::vector<Vector3> FindPath(Vector3 from, Vector3 to) const;

  void OnEnabled() override;

 private:
  struct Mesh;

  std::shared_ptr<const Mesh> mesh;
  std::uint32_t builds = 0;

  BOOST_DESCRIBE_CLASS(WalkSurface, (Component),
                       (agentRadius, agentHeight, highestStep, steepestSlope), (), ())
};

}  // namespace racer::engine
