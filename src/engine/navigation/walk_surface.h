#pragma once

#include <optional>

#include "engine/scene/transform.h"

namespace racer::engine {

// Where one may walk in a room: the flat parts of all solid colliders below this object, kept clear
// of walls and furniture among them. Made on first use; the last surface that was enabled counts.
class WalkSurface : public Component {
 public:
  // Who walks here; steps and slopes above these limits are obstacles.
  float agentRadius = 0.3f, agentHeight = 1.5f;
  float highestStep = 0.2f, steepestSlope = 45;

  WalkSurface();
  ~WalkSurface() override;
  // The surface in use, or null.
  static WalkSurface* Current();

  // Makes it anew, after the room itself has changed.
  void Build();
  // The nearest point to walk on, no farther away than that.
  std::optional<Vector3> FindNearest(Vector3 point, float distance);
  // The corners of the shortest way, the end included; it leads as near as one can get. Empty when
  // one of the points is not near the surface.
  std::vector<Vector3> FindWay(Vector3 from, Vector3 to);

  void OnEnabled() override;

 private:
  struct Mesh;
  bool IsReady();

  std::unique_ptr<Mesh> mesh;

  BOOST_DESCRIBE_CLASS(WalkSurface, (Component),
                       (agentRadius, agentHeight, highestStep, steepestSlope), (), ())
};

}  // namespace racer::engine
