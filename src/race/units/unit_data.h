#pragma once

#include <memory>
#include <string>

#include "engine/base/object.h"
#include "engine/base/ordered_map.h"
#include "engine/math/math.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

class CarryUnit;
class InteractUnit;
class AthleteRunner;

// A unit of the race, either an athlete or a track object, has three parts: its state from the
// latest frame (data), its scene object (mono) and its 3D model. All units share one range of ids.
struct UnitData {
  int UnitId = 0;
  float RunSpeed = 0;
  // The target of the unit's movement, and the state of the smoothing towards it.
  engine::Vector3 NextPos{0}, NextTrackCenter{0};
  engine::Quaternion NextFrameQuaternion{0, 0, 0, 0};
  engine::Vector3 Velocity{0}, CameraFollowVelocity{0};
};

struct AthleteUnitData : UnitData {
  int TeamId = 0;
  std::string PlayerId;
  bool OnField = false;  // whether the unit competes
  bool Running = false, ReachedFinish = false;
  bool FinishAnimEnd = false;  // the athlete has stopped after the finish line
  engine::OrderedMap<int, engine::Ref<CarryUnit>> CarryUnitDict;
  int FovState = 0;
  bool ManualMove = false, ManualAttack = false;
  engine::Vector3 NextModelScale{1}, ModelScaleVelocity{0};
};

struct InteractUnitData : UnitData {
  response::ObjectStatus Status = response::Idle;
};

}  // namespace racer::race
