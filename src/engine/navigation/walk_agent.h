#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

// Moves its object along a path on the current WalkSurface, and turns it the way it walks. Does
// nothing while disabled.
class WalkAgent : public Component {
 public:
  float speed = 1;             // units per second
  float turnSpeed = 480;       // degrees per second
  float stoppingDistance = 0;  // stops when the remaining path is no longer than this
  bool isStopped = false;      // if true, the agent pauses, but keeps its path

  // Requests a path to the point. The path is found in the next update, or as soon as the surface
  // is built.
  void SetDestination(Vector3 point);
  bool IsPathPending() const { return isPending; }
  bool HasPath() const { return !corners.empty(); }
  float GetRemainingDistance() const;  // along the path; 0 without a path

  void OnUpdate() override;
  void OnDisabled() override;

 private:
  void Walk(float distance);
  void TurnTo(Vector3 direction);

  Vector3 destination{0};
  bool isPending = false;
  std::vector<Vector3> corners;  // the corners of the path that are still ahead

  BOOST_DESCRIBE_CLASS(WalkAgent, (Component), (speed, turnSpeed, stoppingDistance, isStopped), (),
                       ())
};

}  // namespace racer::engine
