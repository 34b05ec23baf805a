/*
 * Follows a path corner by corner. SetDestination only notes the request; OnUpdate turns it into
 * corners, walks along them, and drops them once the rest is short enough. Until a new path is
 * found, the agent keeps walking the old one.
 */
#include "engine/navigation/walk_agent.h"

#include "engine/loop/time.h"
#include "engine/navigation/walk_surface.h"

namespace racer::engine {

RACER_COMPONENT(WalkAgent);

void WalkAgent::SetDestination(Vector3 point) {
  destination = point;
  isPending = true;
}

float WalkAgent::GetRemainingDistance() const {
  float distance = 0;
  Vector3 from = GetTransform().GetPosition();
  for (const Vector3& corner : corners) {
    distance += glm::length(corner - from);
    from = corner;
  }
  return distance;
}

void WalkAgent::OnDisabled() {
  corners.clear();
  isPending = false;
}

void WalkAgent::OnUpdate() {
  const WalkSurface* const surface = WalkSurface::Current();
  // The request waits for an unbuilt surface, but without a surface it ends at once with an empty
  // path.
  if (isPending && (!surface || surface->IsBuilt())) {
    isPending = false;
    corners = surface ? surface->FindPath(GetTransform().GetPosition(), destination)
                      : std::vector<Vector3>();
  }
  if (HasPath() && !isStopped) Walk(speed * Time::Delta());
  if (HasPath() && GetRemainingDistance() <= stoppingDistance) corners.clear();
}

// Can pass several corners in one update: with legs of 1 and 3 units, a distance of 2 ends 1 unit
// into the second.
void WalkAgent::Walk(float distance) {
  Transform& transform = GetTransform();
  while (HasPath()) {
    const Vector3 way = corners.front() - transform.GetPosition();
    const float length = glm::length(way);
    if (length > distance) {
      TurnTo(way);
      transform.SetPosition(transform.GetPosition() + way * (distance / length));
      return;
    }
    distance -= length;
    transform.SetPosition(corners.front());
    corners.erase(corners.begin());
  }
}

void WalkAgent::TurnTo(Vector3 direction) {
  direction.y = 0;
  if (Normalize(direction) == Vector3(0)) return;
  const Quaternion now = GetTransform().GetRotation(), goal = LookRotation(direction);
  const float angle = Angle(now, goal), most = turnSpeed * Time::Delta();
  // At 480 degrees per second, an update of 0.02 seconds turns by at most 9.6 degrees.
  GetTransform().SetRotation(angle <= most ? goal : Slerp(now, goal, most / angle));
}

}  // namespace racer::engine
