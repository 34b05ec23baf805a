#pragma once

#include "engine/scene/scene_object.h"
#include "race/track/vertex_path.h"

namespace racer::roster {
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::race {

class PathCreator;

// Runs an athlete's model along a track at constant speed.
class AthletePathFollower : public engine::Component {
 public:
  engine::Ref<PathCreator> pathCreator;
  EndOfPathInstruction endOfPathInstruction = EndOfPathInstruction::Loop;
  float speed = 5;  // units per second
  engine::Ref<roster::SoldierRunBase> runBase;

  void OnFirstFrame() override;
  void OnUpdate() override;

 private:
  void OnPathChanged();

  float distanceTravelled = 0;

  BOOST_DESCRIBE_CLASS(AthletePathFollower, (Component),
                       (pathCreator, endOfPathInstruction, speed, runBase), (), ())
};

}  // namespace racer::race
