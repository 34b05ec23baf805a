#pragma once

#include "engine/math/math.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

// Converts positions between messages and the scene.
struct CoreDataUtil {
  static engine::Vector3 ToVector3(const response::Pos& pos) {
    return engine::Vector3(pos.x(), pos.y(), pos.z());
  }
  static void SetValue(response::Pos& pos, engine::Vector3 vector) {
    pos.set_x(vector.x);
    pos.set_y(vector.y);
    pos.set_z(vector.z);
  }
};

}  // namespace racer::race
