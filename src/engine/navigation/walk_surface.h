#pragma once

#include <optional>

#include "engine/scene/transform.h"
#include "engine/task/task.h"

namespace racer::engine {

// Where one may walk in a room: the flat parts of all solid colliders below this object, kept clear
// of walls and furniture among them. The last surface that was enabled counts.
class WalkSurface : public Component {
 public:
  // Who walks here; steps and slopes above these limits are obstacles.
  float agentRadius = 0.3f, agentHeight = 1.5f;
  float highestStep = 0.2f, steepestSlope = 45;

  WalkSurface();
  ~WalkSurface() override;
  // The surface in use, or null.
  static WalkSurface* Current();

  // Makes it, and anew after the room itself has changed. Most of that is done on a worker; until
  // it has ended, the surface is what it was. The latest call counts.
  Task<> Build();
  bool IsBuilt() const { return mesh != nullptr; }
  // The nearest point to walk on, no farther away than that.
  std::optional<Vector3> FindNearest(Vector3 point, float distance) const;
  // The corners of the shortest way, the end included; it leads as near as one can get. Empty when
  // one of the points is not near the surface.
  std::vector<Vector3> FindWay(Vector3 from, Vector3 to) const;

  void OnEnabled() override;

 private:
  struct Mesh;

  std::shared_ptr<const Mesh> mesh;
  std::uint32_t builds = 0;

  BOOST_DESCRIBE_CLASS(WalkSurface, (Component),
                       (agentRadius, agentHeight, highestStep, steepestSlope), (), ())
};

}  // namespace racer::engine
