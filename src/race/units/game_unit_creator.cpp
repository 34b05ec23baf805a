#include "race/units/game_unit_creator.h"

#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "net/account/login_helper.h"
#include "progression/unlock/unlock_check.h"
#include "race/athlete/athlete_runner.h"
#include "race/room/battle_room_manager.h"
#include "race/units/core_data_util.h"
#include "race/units/game_core_setting.h"
#include "race/units/interact_unit.h"
#include "race/units/unit_utils.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

using engine::Vector3;

namespace {

template <class Mono>
Mono& CreateMono(const char* name, int unitId, Vector3 position, Vector3 face) {
  Mono& mono = engine::Instantiate(engine::RequireTemplate(name).Require<Mono>());
  mono.UnitId = unitId;
  mono.GetBaseTransform().SetPosition(position);
  mono.GetBaseTransform().SetRotation(engine::LookRotation(face));
  return mono;
}

}  // namespace

void GameUnitCreator::CreateInMap(AthleteCoreData& athleteCore, InteractCoreData& interactCore,
                                  std::function<void()> complete) {
  athleteCoreData = &athleteCore;
  interactCoreData = &interactCore;
  onCreateComplete = std::move(complete);
  CreateAnimalInRoom(engine::LoadTicket(*this, creations));
  CreateInteractInRoom();
}

void GameUnitCreator::CreateAnimalInRoom(engine::LoadTicket ticket) {
  const bool showPower = progression::UnlockCheck::ModelUnlock(net::ModuleType::InBattlePowerLv);
  for (const auto& [unitId, info] : BattleRoomManager::Room().Animals) {
    if (athleteCoreData->DataDict.contains(unitId)) continue;
    CreateAnimUnit(info, showPower);
    AthleteRunner::Create(
        info, ticket, [this, info = info](AthleteRunner& model) { OnAnimalCreated(info, model); });
  }
  // Spectators follow the first athlete.
  const auto& own = athleteCoreData->PlayerUnits;
  if (!own.empty()) {
    athleteCoreData->TrackedUnit = *own.begin();
  } else if (!athleteCoreData->DataDict.empty()) {
    athleteCoreData->TrackedUnit = athleteCoreData->DataDict.begin()->first;
  }
}

void GameUnitCreator::CreateAnimUnit(const response::AthleteInfo& info, bool showPower) {
  const int unitId = info.entitynumber();
  const Vector3 position(info.x(), info.y(), info.z());
  const Vector3 center = CoreDataUtil::ToVector3(info.trackcenterpoint());
  auto& mono = CreateMono<AthleteUnitMono>("Race/units/AthleteUnitMono", unitId, position,
                                           CoreDataUtil::ToVector3(info.face()));
  mono.GetCameraFollow().SetPosition(
      UnitUtils::ClampPos(center, position, GameCoreSetting::CameraTrackOffsetRange()));
  mono.Setup(info.athletemodelid());
  mono.ShowRacePower = showPower;

  auto data = std::make_shared<AthleteUnitData>();
  data->UnitId = unitId;
  data->TeamId = info.teamid();
  data->PlayerId = info.userid();
  data->NextPos = position;
  data->NextTrackCenter = center;
  data->OnField = info.isplay();
  data->ManualMove = info.manualmovestate() == 1;
  data->ManualAttack = info.manualattackstate() == 1;
  athleteCoreData->DataDict[unitId] = std::move(data);
  athleteCoreData->MonoDict[unitId] = &mono;
  if (net::LoginHelper::IsSelf(info.userid())) {
    athleteCoreData->PlayerUnits.insert(unitId);
  }
  if (info.isplay()) athleteCoreData->CompetitionUnits.insert(unitId);
}

void GameUnitCreator::OnAnimalCreated(const response::AthleteInfo& info, AthleteRunner& model) {
  const int unitId = info.entitynumber();
  model.anim->Idle();
  model.GoldTrail =
      BattleRoomManager::Room().SelectedItem(info.userid(), core::ResType::ItemGoldWhistle);
  AthleteUnitMono& mono = *athleteCoreData->MonoDict.at(unitId);
  mono.SetHeadTop(model);
  mono.SetTraitView(info.traitmap().empty() ? 0 : info.traitmap(0).key());
  athleteCoreData->ModelDict[unitId] =
      std::make_shared<AthleteUnitModel>(AthleteUnitModel{unitId, &model});
  athleteCoreData->ActivateModel(unitId);
  TriggerComplete();
}

void GameUnitCreator::CreateInteractInRoom() {
  for (const auto& [unitId, object] : BattleRoomManager::Room().Interacts) {
    if (interactCoreData->DataDict.contains(unitId)) continue;
    CreateInteractUnit(object);
    CreateInteractModel(object);
  }
  TriggerComplete();
}

void GameUnitCreator::CreateInteractUnit(const response::SpecialObject& object) {
  const Vector3 position = CoreDataUtil::ToVector3(object.worldpos());
  auto data = std::make_shared<InteractUnitData>();
  data->UnitId = object.id();
  data->NextPos = data->NextTrackCenter = position;
  interactCoreData->DataDict[object.id()] = std::move(data);
  interactCoreData->MonoDict[object.id()] = &CreateMono<InteractUnitMono>(
      "Race/units/InteractUnitMono", object.id(), position, CoreDataUtil::ToVector3(object.face()));
}

void GameUnitCreator::CreateInteractModel(const response::SpecialObject& object) {
  InteractUnit& unit = InteractUnitUtil::Create(object.modelid(), nullptr);
  unit.UpdateItem(object);
  interactCoreData->ModelDict[object.id()] =
      std::make_shared<InteractUnitModel>(InteractUnitModel{object.id(), &unit});
  interactCoreData->ActivateModel(object.id());
}

bool GameUnitCreator::CheckCreateComplete() const {
  const std::size_t athletes = BattleRoomManager::Room().Animals.size();
  const std::size_t objects = BattleRoomManager::Room().Interacts.size();
  return athleteCoreData->DataDict.size() == athletes &&
         athleteCoreData->ModelDict.size() == athletes &&
         interactCoreData->DataDict.size() == objects &&
         interactCoreData->ModelDict.size() == objects;
}

void GameUnitCreator::TriggerComplete() const {
  if (CheckCreateComplete() && onCreateComplete) onCreateComplete();
}

}  // namespace racer::race
