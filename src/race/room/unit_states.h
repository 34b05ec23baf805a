#pragma once

#include "engine/base/ordered_map.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

// The athletes of one frame, by entity number, as HUD and operations get them.
using UnitStateMap = google::protobuf::RepeatedPtrField<response::UnitStateEntry>;
// How far each athlete has run.
using UnitDistances = engine::OrderedMap<int, float>;

// Null when the frame has no such athlete.
inline const response::UnitState* FindUnitState(const UnitStateMap& units, int unitId) {
  for (auto entry = units.rbegin(); entry != units.rend(); ++entry) {
    if (entry->key() == unitId) return &entry->value();
  }
  return nullptr;
}

}  // namespace racer::race
