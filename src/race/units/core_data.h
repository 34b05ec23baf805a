#pragma once

#include <memory>

#include "engine/base/find_value.h"
#include "race/units/unit_data.h"
#include "race/units/unit_mono.h"

namespace racer::race {

// The parts of one unit. Each may be null; the model is until it has loaded. Cheap to copy and safe
// to store, because it does not keep scene objects alive.
struct AthleteUnitFullData {
  std::shared_ptr<AthleteUnitData> Data;
  engine::Ref<AthleteUnitMono> Mono;
  engine::Ref<AthleteRunner> Model;
};
struct InteractUnitFullData {
  std::shared_ptr<InteractUnitData> Data;
  engine::Ref<InteractUnitMono> Mono;
  engine::Ref<InteractUnit> Model;
};

// All units of one kind in the race.
template <class Unit>
class GameCoreData {
 public:
  engine::OrderedMap<int, Unit> Units;  // by id, in the order in which the room listed them

  // Returns a unit without parts if there is none with this id.
  Unit GetFullData(int unitId) const { return engine::GetValue(Units, unitId); }
  // Null if the unit has no scene object.
  engine::Transform* GetTransform(int unitId) const {
    const auto mono = GetFullData(unitId).Mono;
    return mono ? &mono->GetBaseTransform() : nullptr;
  }
  // Destroys the units' scene objects and forgets everything.
  void ClearData() {
    for (const auto& [unitId, unit] : Units) {
      if (unit.Mono) engine::Destroy(&unit.Mono->GetBaseTransform().GetObject());
    }
    Units.clear();
  }
};

class AthleteCoreData : public GameCoreData<AthleteUnitFullData> {
 public:
  int TrackedUnit = 0;                       // followed by camera, HUD and controls
  engine::OrderedSet<int> PlayerUnits;       // the player's own athletes
  engine::OrderedSet<int> CompetitionUnits;  // all units that compete

  // Whether the athlete has finished. Also true for unknown units.
  bool IsFinish(int unitId) const;
  void ClearData();
};

class InteractCoreData : public GameCoreData<InteractUnitFullData> {
 public:
  // Whether the object is no longer in the race. Also true for unknown units.
  bool IsFinish(int unitId) const;
};

}  // namespace racer::race
