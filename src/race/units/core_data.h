#pragma once

#include <memory>

#include "race/units/unit_data.h"
#include "race/units/unit_mono.h"

namespace racer::race {

// Everything about one unit. Each member may be null. Cheap to copy and safe to store, because it
// does not keep scene objects alive.
struct AthleteUnitFullData {
  std::shared_ptr<AthleteUnitData> Data;
  engine::Ref<AthleteUnitMono> Mono;
  std::shared_ptr<AthleteUnitModel> Model;
};
struct InteractUnitFullData {
  std::shared_ptr<InteractUnitData> Data;
  engine::Ref<InteractUnitMono> Mono;
  std::shared_ptr<InteractUnitModel> Model;
};

// All units of one kind in the race by id, in the order in which the room listed them.
template <class TData, class TMono, class TModel>
class GameCoreData {
 public:
  engine::OrderedMap<int, std::shared_ptr<TData>> DataDict;
  engine::OrderedMap<int, engine::Ref<TMono>> MonoDict;
  engine::OrderedMap<int, std::shared_ptr<TModel>> ModelDict;

  virtual ~GameCoreData() = default;
  // Whether the unit has finished. Also true for unknown units.
  virtual bool IsFinish(int unitId) const = 0;
  // Destroys the units' scene objects and forgets everything.
  virtual void ClearData();
  // Null if the unit has no scene object.
  engine::Transform* GetTransform(int unitId) const;
  // Attaches the model to the unit's scene object once both exist.
  void ActivateModel(int unitId);
};

class AthleteCoreData : public GameCoreData<AthleteUnitData, AthleteUnitMono, AthleteUnitModel> {
 public:
  int TrackedUnit = 0;                       // followed by camera, HUD and controls
  engine::OrderedSet<int> PlayerUnits;       // the player's own athletes
  engine::OrderedSet<int> CompetitionUnits;  // all units that compete

  AthleteUnitFullData GetFullData(int unitId) const;
  bool IsFinish(int unitId) const override;
  void ClearData() override;
};

class InteractCoreData
    : public GameCoreData<InteractUnitData, InteractUnitMono, InteractUnitModel> {
 public:
  InteractUnitFullData GetFullData(int unitId) const;
  bool IsFinish(int unitId) const override;
};

extern template class GameCoreData<AthleteUnitData, AthleteUnitMono, AthleteUnitModel>;
extern template class GameCoreData<InteractUnitData, InteractUnitMono, InteractUnitModel>;

}  // namespace racer::race
