#include "race/units/core_data.h"

#include "race/athlete/athlete_runner.h"
#include "race/units/interact_unit.h"

namespace racer::race {

namespace {

// Null if the table lacks the unit.
template <class Table>
typename Table::mapped_type Find(const Table& table, int unitId) {
  const auto found = table.find(unitId);
  return found == table.end() ? typename Table::mapped_type() : found->second;
}

}  // namespace

engine::Transform* AthleteUnitModel::GetModelTransform() const {
  return RunBase ? &RunBase->GetTransform() : nullptr;
}

int AthleteUnitModel::GetModelId() const { return RunBase ? RunBase->BigAnimalData.ModelId : 0; }

engine::Transform* InteractUnitModel::GetModelTransform() const {
  return InteractUnit ? &InteractUnit->GetTransform() : nullptr;
}

template <class TData, class TMono, class TModel>
void GameCoreData<TData, TMono, TModel>::ClearData() {
  for (const auto& [unitId, mono] : MonoDict) {
    if (mono) engine::Destroy(&mono->GetBaseTransform().GetObject());
  }
  DataDict.clear();
  MonoDict.clear();
  ModelDict.clear();
}

template <class TData, class TMono, class TModel>
engine::Transform* GameCoreData<TData, TMono, TModel>::GetTransform(int unitId) const {
  const engine::Ref<TMono> mono = Find(MonoDict, unitId);
  return mono ? &mono->GetBaseTransform() : nullptr;
}

template <class TData, class TMono, class TModel>
void GameCoreData<TData, TMono, TModel>::ActivateModel(int unitId) {
  const engine::Ref<TMono> mono = Find(MonoDict, unitId);
  const std::shared_ptr<TModel> model = Find(ModelDict, unitId);
  engine::Transform* transform = model ? model->GetModelTransform() : nullptr;
  if (!mono || !transform) return;
  transform->GetObject().SetParent(&mono->GetContent().GetObject(), false);
  transform->SetLocalPosition(engine::Vector3(0));
  transform->SetLocalEuler(engine::Vector3(0));
}

template class GameCoreData<AthleteUnitData, AthleteUnitMono, AthleteUnitModel>;
template class GameCoreData<InteractUnitData, InteractUnitMono, InteractUnitModel>;

AthleteUnitFullData AthleteCoreData::GetFullData(int unitId) const {
  const std::shared_ptr<AthleteUnitData> data = Find(DataDict, unitId);
  if (!data) return {};
  return {data, Find(MonoDict, unitId), Find(ModelDict, unitId)};
}

bool AthleteCoreData::IsFinish(int unitId) const {
  const std::shared_ptr<AthleteUnitData> data = Find(DataDict, unitId);
  return !data || data->ReachedFinish;
}

void AthleteCoreData::ClearData() {
  PlayerUnits.clear();
  CompetitionUnits.clear();
  // Returns the models to their pool before their parents are destroyed.
  for (const auto& [unitId, model] : ModelDict) {
    if (model && model->RunBase) model->RunBase->ResetSoldier();
  }
  GameCoreData::ClearData();
}

InteractUnitFullData InteractCoreData::GetFullData(int unitId) const {
  const std::shared_ptr<InteractUnitData> data = Find(DataDict, unitId);
  if (!data) return {};
  return {data, Find(MonoDict, unitId), Find(ModelDict, unitId)};
}

bool InteractCoreData::IsFinish(int unitId) const {
  const std::shared_ptr<InteractUnitData> data = Find(DataDict, unitId);
  return !data || data->Status == response::Finish;
}

}  // namespace racer::race
