#pragma once

#include "engine/base/ordered_map.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

// The athletes of one frame by entity number, as passed to the HUD and the controls.
using UnitStateMap = google::protobuf::RepeatedPtrField<response::UnitStateEntry>;
// How far each athlete has run.
using UnitDistances = engine::OrderedMap<int, float>;

// Null if the frame lacks the athlete.
inline const response::UnitState* FindUnitState(const UnitStateMap& units, int unitId) {
  for (auto entry = units.rbegin(); entry != units.rend(); ++entry) {
    if (entry->key() == unitId) return &entry->value();
  }
  return nullptr;
}

}  // namespace racer::race
