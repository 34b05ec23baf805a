#pragma once

#include <optional>

#include "engine/scene/transform.h"
#include "engine/task/task.h"

namespace racer::engine {

// The navigation mesh of a room. It covers the flat parts of all solid colliders below this object,
// except close to walls and furniture. The surface that was enabled last is the current one.
class WalkSurface : public Component {
 public:
  // Steps and slopes above these limits are obstacles.
  float agentRadius = 0.3f, agentHeight = 1.5f;
  float highestStep = 0.2f, steepestSlope = 45;

  WalkSurface();
  ~WalkSurface() override;
  // Returns the surface in use, or null.
  static WalkSurface* Current();

  // Builds the surface. Call it again after the room has changed. Most of this is done on a worker
  // thread, while the old surface stays in use. A newer call replaces an unfinished one.
  Task<> Build();
  bool IsBuilt() const { return mesh != nullptr; }
  // Returns the nearest walkable point within `distance`.
  std::optional<Vector3> FindNearest(Vector3 point, float distance) const;
  // Returns the corners of the shortest path, including the end. Ends as close to `to` as possible.
  // Empty if either point is too far from the surface.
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
