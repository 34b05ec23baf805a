/*
 * Moves an object along a path by adding speed times frame time to a travelled distance and
 * looking up the point and rotation there. The path is stored in its creator's local space, so
 * results are converted to world space. When the path changes, the distance is recalculated.
 */
#include "race/stage/athlete_path_follower.h"

#include "engine/loop/time.h"
#include "race/stage/path_creator.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"

namespace racer::race {

RACER_COMPONENT(AthletePathFollower);

void AthletePathFollower::OnFirstFrame() {
  if (pathCreator) {
    pathCreator->pathUpdated.Subscribe(engine::Bind<&AthletePathFollower::OnPathChanged>(this));
  }
  if (runBase && runBase->anim) runBase->anim->Run();
}

void AthletePathFollower::OnPathChanged() {
  // The old distance may lie elsewhere on the new path, so the athlete continues from the point
  // nearest to its present position.
  const engine::Vector3 position =
      pathCreator->GetTransform().ToLocal(GetTransform().GetPosition());
  distanceTravelled = pathCreator->GetPath().GetClosestDistanceAlongPath(position);
}

void AthletePathFollower::OnUpdate() {
  if (!pathCreator) return;
  distanceTravelled += speed * engine::Time::Delta();
  const VertexPath& path = pathCreator->GetPath();
  const engine::Transform& space = pathCreator->GetTransform();
  GetTransform().SetPosition(
      space.ToWorld(path.GetPointAtDistance(distanceTravelled, endOfPathInstruction)));
  GetTransform().SetRotation(space.GetRotation() *
                             path.GetRotationAtDistance(distanceTravelled, endOfPathInstruction));
}

}  // namespace racer::race
