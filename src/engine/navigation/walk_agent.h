#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

// Walks its object over the current WalkSurface and turns it along the way. Switched off with
// SetEnabled it leaves the object alone.
class WalkAgent : public Component {
 public:
  float speed = 1;             // units a second
  float turnSpeed = 480;       // degrees a second
  float stoppingDistance = 0;  // it has arrived when no more than this is left
  bool isStopped = false;      // stands still and keeps its way

  // Asks for a way, which is there after its next update, or as soon as there is a surface.
  void SetDestination(Vector3 point);
  bool IsWayPending() const { return isPending; }
  bool HasWay() const { return !corners.empty(); }
  float GetRemainingDistance() const;  // along the way; 0 without one

  void OnUpdate() override;
  void OnDisabled() override;

 private:
  void Walk(float distance);
  void TurnTo(Vector3 direction);

  Vector3 destination{0};
  bool isPending = false;
  std::vector<Vector3> corners;  // still ahead

  BOOST_DESCRIBE_CLASS(WalkAgent, (Component), (speed, turnSpeed, stoppingDistance, isStopped), (),
                       ())
};

}  // namespace racer::engine
