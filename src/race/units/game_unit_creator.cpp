/*
 * Builds the scene objects and data for all units listed in the battle room. Each athlete is
 * registered at once without a model, which arrives later through OnAnimalCreated, while track
 * objects are complete as soon as they are created. Both paths end in TriggerComplete, which
 * reports back when no registered unit lacks its model. The units go into the caller's two data
 * objects, which must outlive the pending loads.
 */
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
  // The template must exist and carry a Mono component; there is no fallback for a missing one.
  Mono& mono = engine::Instantiate(engine::RequireTemplate(name).Require<Mono>());
  mono.UnitId = unitId;
  mono.GetBaseTransform().SetPosition(position);
  mono.GetBaseTransform().SetRotation(engine::LookRotation(face));
  return mono;
}

void Attach(const engine::Component& model, const UnitMono& mono) {
  // The model goes under the content transform, so that it takes part in the size changes applied
  // there. Position and angles are then zeroed to align it with the unit.
  model.GetObject().SetParent(&mono.GetContent().GetObject(), false);
  model.GetTransform().SetLocalPosition(Vector3(0));
  model.GetTransform().SetLocalEuler(Vector3(0));
}

}  // namespace

void GameUnitCreator::CreateInMap(AthleteCoreData& athleteCore, InteractCoreData& interactCore,
                                  std::function<void()> complete) {
  // The pointers and the callback must be in place before the first model is requested, because
  // OnAnimalCreated uses them.
  athleteCoreData = &athleteCore;
  interactCoreData = &interactCore;
  onCreateComplete = std::move(complete);
  CreateAnimalInRoom(engine::LoadTicket(*this, creations));
  CreateInteractInRoom();
}

void GameUnitCreator::CreateAnimalInRoom(engine::LoadTicket ticket) {
  const bool showPower = progression::UnlockCheck::ModelUnlock(net::ModuleType::InBattlePowerLv);
  for (const auto& [unitId, info] : BattleRoomManager::Room().Animals) {
    // Units that are already registered keep their objects and data.
    if (athleteCoreData->Units.contains(unitId)) continue;
    // The unit has to be registered before its model is requested, because OnAnimalCreated looks
    // it up with at(), which throws for an unknown id.
    CreateAnimUnit(info, showPower);
    // The callback gets its own copy of info, since it can run after this loop has ended.
    AthleteRunner::Create(
        info, ticket, [this, info = info](AthleteRunner& model) { OnAnimalCreated(info, model); });
  }
  // Spectators follow the first athlete.
  const auto& own = athleteCoreData->PlayerUnits;
  if (!own.empty()) {
    athleteCoreData->TrackedUnit = *own.begin();
  } else if (!athleteCoreData->Units.empty()) {
    athleteCoreData->TrackedUnit = athleteCoreData->Units.begin()->first;
  }
}

// Creates the athlete without its model, so that its position and camera target are available
// while the model loads.
void GameUnitCreator::CreateAnimUnit(const response::AthleteInfo& info, bool showPower) {
  const int unitId = info.entitynumber();
  const Vector3 position(info.x(), info.y(), info.z());
  const Vector3 center = CoreDataUtil::ToVector3(info.trackcenterpoint());
  auto& mono = CreateMono<AthleteUnitMono>("Race/units/AthleteUnitMono", unitId, position,
                                           CoreDataUtil::ToVector3(info.face()));
  // Uses the same limit as the movement code, so the camera does not drift when the first update
  // arrives.
  mono.GetCameraFollow().SetPosition(
      UnitUtils::ClampPos(center, position, GameCoreSetting::CameraTrackOffsetRange()));
  mono.Setup(info.athletemodelid());
  mono.ShowRacePower = showPower;

  auto data = std::make_shared<AthleteUnitData>();
  data->UnitId = unitId;
  data->TeamId = info.teamid();
  data->PlayerId = info.userid();
  // The targets start at the current place. Otherwise the smoothing would pull the athlete towards
  // the origin until a frame sets them.
  data->NextPos = position;
  data->NextTrackCenter = center;
  data->OnField = info.isplay();
  data->ManualMove = info.manualmovestate() == 1;
  data->ManualAttack = info.manualattackstate() == 1;
  // The null model keeps CheckCreateComplete false until this athlete has loaded.
  athleteCoreData->Units[unitId] = {std::move(data), &mono, nullptr};
  if (net::LoginHelper::IsSelf(info.userid())) {
    athleteCoreData->PlayerUnits.insert(unitId);
  }
  // Athletes who are not playing still get a unit, but do not count as competitors.
  if (info.isplay()) athleteCoreData->CompetitionUnits.insert(unitId);
}

void GameUnitCreator::OnAnimalCreated(const response::AthleteInfo& info, AthleteRunner& model) {
  const int unitId = info.entitynumber();
  model.anim->Idle();
  model.GoldTrail =
      BattleRoomManager::Room().SelectedItem(info.userid(), core::ResType::ItemGoldWhistle);
  AthleteUnitFullData& athlete = athleteCoreData->Units.at(unitId);
  athlete.Mono->SetHeadTop(model);
  // An athlete without traits is shown with trait 0; of several, only the first is used.
  athlete.Mono->SetTraitView(info.traitmap().empty() ? 0 : info.traitmap(0).key());
  athlete.Model = &model;
  Attach(model, *athlete.Mono);
  // Must come last, because the completion check looks at the Model set above and the callback may
  // rely on the finished unit.
  TriggerComplete();
}

void GameUnitCreator::CreateInteractInRoom() {
  for (const auto& [unitId, object] : BattleRoomManager::Room().Interacts) {
    if (!interactCoreData->Units.contains(unitId)) CreateInteractUnit(object);
  }
  // Needed when no athlete model is pending any more, for example in a room without athletes.
  // Otherwise the check fails here and the last OnAnimalCreated reports completion.
  TriggerComplete();
}

void GameUnitCreator::CreateInteractUnit(const response::SpecialObject& object) {
  const Vector3 position = CoreDataUtil::ToVector3(object.worldpos());
  auto data = std::make_shared<InteractUnitData>();
  data->UnitId = object.id();
  data->NextPos = data->NextTrackCenter = position;
  auto& mono = CreateMono<InteractUnitMono>("Race/units/InteractUnitMono", object.id(), position,
                                            CoreDataUtil::ToVector3(object.face()));
  InteractUnit& model = InteractUnitUtil::Create(object.modelid(), nullptr);
  model.UpdateItem(object);
  Attach(model, mono);
  // Registered with its model already attached, so a track object never holds up completion.
  interactCoreData->Units[object.id()] = {std::move(data), &mono, &model};
}

bool GameUnitCreator::CheckCreateComplete() const {
  const auto hasModel = [](const auto& unit) { return bool(unit.second.Model); };
  // An empty list counts as complete, so a race without track objects waits for its athletes only.
  return std::ranges::all_of(athleteCoreData->Units, hasModel) &&
         std::ranges::all_of(interactCoreData->Units, hasModel);
}

void GameUnitCreator::TriggerComplete() const {
  if (CheckCreateComplete() && onCreateComplete) onCreateComplete();
}

}  // namespace racer::race
