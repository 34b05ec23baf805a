#pragma once

#include <memory>
#include <string>

#include "engine/base/object.h"
#include "engine/base/ordered_map.h"
#include "engine/math/math.h"
#include "proto/battle_response.pb.h"

namespace racer::engine {
class Transform;
}

namespace racer::race {

class CarryUnit;
class InteractUnit;
class AthleteRunner;

// A unit of the race, athlete or track object, is three things: what the latest frame says of it
// (its data), its object in the scene (its mono) and its 3D model. All share one space of ids.
struct UnitData {
  int UnitId = 0;
  float RunSpeed = 0;
  // Where the unit goes to, and the state of the smoothing that takes it there.
  engine::Vector3 NextPos{0}, NextTrackCenter{0};
  engine::Quaternion NextFrameQuaternion{0, 0, 0, 0};
  engine::Vector3 Velocity{0}, CameraFollowVelocity{0};
};

struct AthleteUnitData : UnitData {
  int TeamId = 0;
  std::string PlayerId;
  bool OnField = false;  // competes
  bool Running = false, ReachedFinish = false;
  bool FinishAnimEnd = false;  // the run-out beyond the line has ended
  engine::OrderedMap<int, engine::Ref<CarryUnit>> CarryUnitDict;
  int FovState = 0;
  bool ManualMove = false, ManualAttack = false;
  engine::Vector3 NextModelScale{1}, ModelScaleVelocity{0};
};

struct InteractUnitData : UnitData {
  response::ObjectStatus Status = response::Idle;
};

struct AthleteUnitModel {
  int UnitId = 0;
  engine::Ref<AthleteRunner> RunBase;

  engine::Transform* GetModelTransform() const;
  int GetModelId() const;
};

struct InteractUnitModel {
  int UnitId = 0;
  engine::Ref<race::InteractUnit> InteractUnit;

  engine::Transform* GetModelTransform() const;
};

}  // namespace racer::race
