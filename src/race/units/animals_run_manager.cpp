/*
 * Plays a race back from the server's numbered frames. At each frame interval, OnFixedUpdate lets
 * FrameHandler take the queued frames, and UpdateDesiredFrameState hands each one to the athletes,
 * objects, events and views. If no new frame is there, the last one is moved on at constant speed
 * and applied in the same way, until a real frame replaces it or the allowance runs out. OnUpdate
 * then moves the units on screen between frames. CoreState controls all this: fixed updates do
 * nothing before InitGame sets Ready, the first frame past the start frame sets Running, and
 * StopGame sets End.
 */
#include "race/units/animals_run_manager.h"

#include "core/audio/audio_controller.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/events/event_bus.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/localisation.h"
#include "engine/data/text_form.h"
#include "engine/loop/time.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/operate_handler.h"
#include "race/flow/game_flow_manager.h"
#include "race/flow/racing_event_manager.h"
#include "race/hud/animals_run_ui_content.h"
#include "race/hud/player_operate_view.h"
#include "race/room/game_analyzer.h"
#include "race/stage/broadcast_core.h"
#include "race/stage/game_maps.h"
#include "race/stage/path_creator.h"
#include "race/stage/race_cameras.h"
#include "race/units/core_data_util.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_running.h"
#include "race/units/game_core_setting.h"
#include "race/units/head_widgets.h"
#include "race/units/interact_unit.h"
#include "race/units/server_effect_handler.h"
#include "race/units/server_event_handler.h"
#include "race/units/unit_utils.h"

namespace racer::race {

using engine::Vector3;

RACER_COMPONENT(AnimalsRunManager);

namespace {

// The cast relies on the map table and the enum sharing their values. Without map data, the path
// ends at its last point.
EndOfPathInstruction GetEndOfPath() {
  const auto& map = GameCoreManager::Instance().MapLoader.GetMapData();
  return map ? static_cast<EndOfPathInstruction>(map->EndOfPath) : EndOfPathInstruction::Stop;
}

bool IsFinite(const response::Pos& pos) {
  return std::isfinite(pos.x()) && std::isfinite(pos.y()) && std::isfinite(pos.z());
}

// Whether the frame contains neither NaN nor infinity, which would spread to everything computed
// from it.
bool IsFinite(const response::FrameState& frame) {
  for (const response::UnitStateEntry& entry : frame.unitstatemap()) {
    const response::UnitState& state = entry.value();
    // One test covers several numbers: a sum with a NaN or an infinity in it is not finite either,
    // and opposite infinities add up to NaN.
    if (!std::isfinite(state.x() + state.y() + state.z() + state.distanceall()) ||
        !std::isfinite(state.speedprogressstate().progressvalue()) ||
        !IsFinite(state.trackcenterpoint()))
      return false;
  }
  for (const response::SpecialObjectEntry& entry : frame.specialobjectmap()) {
    const response::SpecialObject& object = entry.value();
    if (!std::isfinite(object.distanceall() + object.movespeed()) || !IsFinite(object.worldpos()) ||
        !IsFinite(object.face()))
      return false;
  }
  return true;
}

}  // namespace

AthleteCoreData& AnimalsRunManager::GetAthleteCoreData() const {
  return GameCoreManager::Instance().AthleteData;
}

InteractCoreData& AnimalsRunManager::GetInteractCoreData() const {
  return GameCoreManager::Instance().InteractData;
}

const UnitStateMap& AnimalsRunManager::GetUnitStateMap() const {
  // Gives the function something to refer to before the first frame. Otherwise the result belongs
  // to the current frame, which goes back to the room once the next one replaces it, so callers
  // must not keep the reference.
  static const UnitStateMap none;
  return desiredFrameState ? desiredFrameState->unitstatemap() : none;
}

const VertexPath* AnimalsRunManager::GetCurrentPath() const {
  const auto& map = GameCoreManager::Instance().MapLoader.GetMapEntity();
  if (!map || !map->PathEntity) return nullptr;
  const VertexPath& path = map->PathEntity->pathCreator->GetPath();
  // A path without length counts as no path, because callers divide by the length.
  return path.GetLength() > 0 ? &path : nullptr;
}

Vector3 AnimalsRunManager::GetPathEndDirection() const {
  // Measures a little before the end, because on a looping path the end is the start again and
  // would give the direction there. On a track of length 200, the direction is taken at 197, which
  // is time 0.985.
  constexpr float BeforeEnd = 3;
  const VertexPath* path = GetCurrentPath();
  return path ? path->GetDirectionAtDistance(path->GetLength() - BeforeEnd, GetEndOfPath())
              : Vector3(0);
}

void AnimalsRunManager::OnCreated() {
  MonoSingleton::OnCreated();
  core::Bus().Subscribe<core::EventStopGame>(engine::Bind<&AnimalsRunManager::StopGame>(this));
  core::Bus().Subscribe(engine::Bind<&AnimalsRunManager::OnFinishResult>(this));
}

void AnimalsRunManager::OnFirstFrame() {
  InitData();
  InitGame();
}

// Resets what belongs to one race. AvailableFrameChaseCount can keep its old value, because
// nothing is extrapolated without a current frame, and the first frame sets it anew.
void AnimalsRunManager::InitData() {
  Prediction.Setup();
  desiredFrameState.reset();
  lasting = {};
  CoreState = GameCoreState::Prepare;
  FrameId = FrameInterpolationCount = 0;
  // Zero makes the first fixed update that gets as far as the timer handle a frame at once.
  frameIntervalTime = 0;
  landingTriggered = false;
  animalsDistanceDic.clear();
}

void AnimalsRunManager::InitGame() {
  CoreState = GameCoreState::Ready;
  SetDirLightColor();
  InitAnimalEffect();
  if (const auto cameras = GameCameraManager::Instance()) cameras->Setup();
  if (animalsRunUIContent) {
    animalsRunUIContent->SetUp(GetAthleteCoreData());
    animalsRunUIContent->ShowSliderProgressDetail();
  }
  // Comes last, so that cached events find the light, the cameras and the interface already set
  // up.
  ProcessCacheEvent();
}

// Gives the scene's light the direction and strength of the map's sun and the theme's color.
void AnimalsRunManager::SetDirLightColor() {
  const MapLoader& mapLoader = GameCoreManager::Instance().MapLoader;
  auto* const maps = core::Context::FindService<GameMaps>();
  // Until the map has loaded, the light keeps the settings of the scene. The same goes for the
  // rotation and strength if the map has no sun, and for the color if its theme has none.
  if (!mapLoader.LoadComplete() || !maps) return;
  if (const engine::Light* sun = mapLoader.GetMapEntity()->ModelEntity->GetSun()) {
    mainDirLight->GetTransform().SetRotation(sun->GetTransform().GetRotation());
    mainDirLight->intensity = sun->intensity;
    mainDirLight->shadowStrength = sun->shadowStrength;
  }
  const auto* const color =
      engine::FindValue(maps->GetThemeColor(), mapLoader.GetMapData()->ScenesType);
  if (color) {
    engine::ParseText(*color, mainDirLight->color);
  }
}

void AnimalsRunManager::InitAnimalEffect() {
  const auto gameData = GameFlowManager::Instance().GetGameData();
  const CompetitionType battleType = gameData && gameData->RoomDetail
                                         ? gameData->RoomDetail->GetCompetitionType()
                                         : CompetitionType::None;
  for (const auto& [unitId, athlete] : GetAthleteCoreData().Units) {
    const auto& mono = athlete.Mono;
    // Each athlete needs an entry in the room's Animals, as at() fails for an unknown unit.
    const response::AthleteInfo& info = BattleRoomManager::Room().Animals.at(unitId);
    if (GameCoreManager::Instance().IsPlayerUnit(unitId)) {
      mono->ShowPlayerTag();
      // A player can have several athletes, but just one unit is tracked, so this call is made for
      // one athlete at most.
      if (unitId == GameCoreManager::Instance().GetTrackedUnit()) mono->SetPlayerListener();
    } else {
      mono->ShowPlayerName(UnitUtils::UnitName(
          battleType, info,
          engine::GetValue(BattleRoomManager::Room().UserInfoMap, info.userid())));
    }
    if (mono->ShowRacePower) {
      constexpr float Scale = 1.5f;
      mono->GetPowerTip().ShowPower(info.power() / core::GameConfig::INT_HUNDRED, info.powerlv(),
                                    Scale);
      mono->GetPowerTip().ShowPowerAnim();
    }
  }
}

void AnimalsRunManager::ProcessCacheEvent() {
  if (CoreState != GameCoreState::End) BattleRoomManager::Instance().ProcessCacheEvent();
}

void AnimalsRunManager::OnFixedUpdate() {
  if (CoreState != GameCoreState::Ready && CoreState != GameCoreState::Running) return;
  // An empty queue still leads to FrameHandler, which then extrapolates. That is pointless once
  // all athletes have finished, and impossible before the first frame.
  if (BattleRoomManager::Room().FrameStateData.empty()) {
    const bool isOver = std::ranges::all_of(GetAthleteCoreData().Units, [](const auto& athlete) {
      return athlete.second.Data->ReachedFinish;
    });
    if (isOver || !desiredFrameState) return;
  }
  // Counts down in fixed steps. With a frame time of 0.1 seconds and a step of 0.02, for example,
  // about every fifth call handles a frame.
  if (frameIntervalTime <= 0) {
    FrameHandler();
    frameIntervalTime = GameCoreSetting::FrameTimeSeconds();
  }
  frameIntervalTime -= engine::Time::FixedStep;
}

// Brings playback at least one frame further, if extrapolation is allowed. With FrameId at 53
// after extrapolation, a late frame 51 replaces the guessed state and is then extrapolated to 52,
// 53 and 54, so that the correction doesn't set the race back. With no new frame, 53 simply
// becomes 54.
void AnimalsRunManager::FrameHandler() {
  const int earlierId = FrameId;
  // Must be determined before SkipMissedFrames empties the queue and before the first frame is
  // stored.
  isJoining = !desiredFrameState || IsBehind();
  if (IsBehind()) SkipMissedFrames();
  StateDequeueThenUpdate();
  const auto cameras = GameCameraManager::Instance();
  // The exchange comes first in the condition so that the flag is cleared even without cameras.
  // The extrapolated frames below then move the units normally instead of making them jump.
  if (std::exchange(isJoining, false) && cameras && !GameCameraManager::IsPresentFrame(FrameId)) {
    cameras->Cut();
  }
  // Each pass raises the frame number by one and uses up one of the allowed frames, so the loop
  // ends.
  while (InterpolationValid() && desiredFrameState->frameid() <= earlierId) {
    InterpolationFrame();
    UpdateDesiredFrameState();
  }
}

// Whether playback lags by more than a second.
bool AnimalsRunManager::IsBehind() const {
  constexpr int MaxFrames = 10;
  const auto& waiting = BattleRoomManager::Room().FrameStateData;
  // With FrameId at 50, a newest frame of 60 is still played normally, while 61 causes a skip.
  return !waiting.empty() && waiting.back()->frameid() > FrameId + MaxFrames;
}

// Skips to the latest frame after the player was away. Of the missed frames, applies only the
// effects that still last.
void AnimalsRunManager::SkipMissedFrames() {
  auto& room = BattleRoomManager::Instance();
  // Works on a copy, so that ApplyMissedEffects can compare the effects before and after the gap.
  // An effect that both began and ended within the gap appears in neither and is left out.
  LastingStates now = lasting;
  // Leaves the newest frame in the queue, for StateDequeueThenUpdate to apply in full. This needs
  // a queue that isn't empty, which IsBehind has ensured.
  while (BattleRoomManager::Room().FrameStateData.size() > 1) {
    auto missed = room.TakeFrame();
    now.Note(*missed);
    for (const auto& trigger : missed->eventtrigger())
      ServerEventHandler::ApplyMissedEvent(trigger);
    room.RecycleFrame(std::move(missed));
  }
  ApplyMissedEffects(std::move(now));
  const int newest = BattleRoomManager::Room().FrameStateData.back()->frameid();
  // Drops the announcer's missed lines, except before the start, when there is time to catch up.
  if (newest <= GameCoreSetting::RunStartFrame()) return;
  while (room.TakeBroadcast(newest - 1)) continue;
}

// Replaces the set of lasting effects and applies just the difference. If A and B lasted before
// and B and C last now, A ends, C begins and B is left alone. An empty argument ends them all.
void AnimalsRunManager::ApplyMissedEffects(LastingStates now) {
  // Takes the state by value, because the flag is changed to begin or end while the stored entry
  // must stay as it is.
  const auto takeUp = [&](response::SkillAndBuffState state, int flag) {
    state.set_stateflag(flag);
    const AthleteUnitFullData athlete = GetAthleteCoreData().GetFullData(state.triggerid());
    // Athletes who have finished are passed over, though their effects stay recorded in the set.
    if (athlete.Data && !athlete.Data->ReachedFinish)
      GameCoreRunning::ApplyMissedEffect(state, athlete);
  };
  const LastingStates before = std::exchange(lasting, std::move(now));
  // Ends go before beginnings, so that no old effect is ended after its successor has begun.
  for (const auto& state : before.Get()) {
    if (!lasting.Contains(state)) takeUp(state, StateEnds);
  }
  for (const auto& state : lasting.Get()) {
    if (!before.Contains(state)) takeUp(state, StateBegins);
  }
}

void AnimalsRunManager::OnConnectionLost() {
  // With the set now empty, an effect that the server sends again counts as new and is begun
  // again.
  ApplyMissedEffects({});
  for (const auto& [unitId, athlete] : GetAthleteCoreData().Units) {
    if (athlete.Model && !athlete.Data->ReachedFinish)
      athlete.Model->OperateHandler->OperateToSlideEnd();
  }
}

void AnimalsRunManager::StateDequeueThenUpdate() {
  auto& room = BattleRoomManager::Instance();
  // Applies each waiting frame in full and in order, not just the last, because each may carry its
  // own events and effects.
  while (auto next = room.TakeFrame()) {
    // A frame with invalid numbers is dropped before it changes anything: the current state stays,
    // and the allowance for extrapolation isn't renewed.
    if (!IsFinite(*next)) {
      engine::LogError(fmt::format("race frame {} contains invalid numbers", next->frameid()));
      room.RecycleFrame(std::move(next));
      continue;
    }
    AvailableFrameChaseCount = GameCoreSetting::MaxFrameInterpolation();
    isExtrapolated = false;
    // The frame that is replaced goes back to the room for reuse.
    room.RecycleFrame(std::exchange(desiredFrameState, std::move(next)));
    UpdateDesiredFrameState();
  }
}

bool AnimalsRunManager::InterpolationValid() const {
  // Extrapolation waits until the countdown's start frame has passed, and stops when the allowance
  // is used up, so units don't run on for long without word from the server.
  return desiredFrameState && GetCurrentPath() && AvailableFrameChaseCount > 0 &&
         FrameId > RacingEventManager::Instance().CountDownStartFrame;
}

// Extrapolates one frame at constant speed, overwriting the current frame.
void AnimalsRunManager::InterpolationFrame() {
  ++FrameInterpolationCount;
  --AvailableFrameChaseCount;
  isExtrapolated = true;
  const VertexPath& path = *GetCurrentPath();
  for (response::UnitStateEntry& entry : *desiredFrameState->mutable_unitstatemap()) {
    // Finished athletes stay where they are. Their old effects need no clearing, since effects are
    // read for unfinished athletes alone.
    if (!entry.value().isfinish()) InterpolationAthlete(*entry.mutable_value(), path);
  }
  for (response::SpecialObjectEntry& entry : *desiredFrameState->mutable_specialobjectmap()) {
    const int status = entry.value().status();
    if (status == response::Active || status == response::Effective) {
      InterpolationInteract(*entry.mutable_value(), path);
    }
  }
  // The events were already triggered when the real frame was applied and must not happen again.
  desiredFrameState->clear_eventtrigger();
  // FrameHandler's loop depends on this step to reach its end.
  desiredFrameState->set_frameid(desiredFrameState->frameid() + 1);
}

namespace {

// An extrapolated step of 0.1 seconds.
struct ExtrapolatedStep {
  // Needs a path with a length above zero, which GetCurrentPath ensures.
  ExtrapolatedStep(double speed, double distance, const VertexPath& path) {
    constexpr float Seconds = 0.1f, BeforeEnd = 1;
    const float length = path.GetLength(), last = length - BeforeEnd;
    const auto from = static_cast<float>(distance);
    // Stops one unit before the end. On a track of length 100, a unit at 98.5 with speed 12 would
    // reach 99.7 but is held at 99 and counts as at the end. The max keeps the upper bound from
    // falling below the lower one, which std::clamp doesn't allow.
    to = std::clamp(static_cast<float>(speed) * Seconds + from, 0.0f, std::max(last, 0.0f));
    isAtEnd = engine::Approximately(to, last);
    center = path.GetPointAtTime(to / length, GetEndOfPath());
    // The movement of the track's center during the step. Callers add it to a unit's own position.
    way = center - path.GetPointAtTime(from / length, GetEndOfPath());
  }
  float to;
  bool isAtEnd;
  Vector3 center, way;
};

}  // namespace

void AnimalsRunManager::InterpolationAthlete(response::UnitState& state,
                                             const VertexPath& path) const {
  const ExtrapolatedStep step(state.speedprogressstate().progressvalue(), state.distanceall(),
                              path);
  // A guess that the next real frame may take back; see FixUpdateAthleteOther.
  if (step.isAtEnd) state.set_isfinish(true);
  state.clear_skillbuffstate();  // these effects have already been applied
  CoreDataUtil::SetValue(*state.mutable_trackcenterpoint(), step.center);
  state.set_forcedstate(0);
  // Adding the center's movement keeps the athlete's sideways offset. An athlete 2 units beside
  // the center is still 2 beside it after a step on a straight track.
  state.set_x(state.x() + step.way.x);
  state.set_y(state.y() + step.way.y);
  state.set_z(state.z() + step.way.z);
  state.set_distanceall(step.to);
}

void AnimalsRunManager::InterpolationInteract(response::SpecialObject& object,
                                              const VertexPath& path) const {
  const ExtrapolatedStep step(object.movespeed(), object.distanceall(), path);
  if (step.isAtEnd) object.set_status(response::Finish);
  CoreDataUtil::SetValue(*object.mutable_worldpos(),
                         CoreDataUtil::ToVector3(object.worldpos()) + step.way);
  object.set_distanceall(step.to);
}

// Applies the current frame, whether real or extrapolated. The order matters: positions come
// before finishes, so that an athlete still gets the position of the frame in which it finishes,
// and the distances are collected before the interface reads them.
void AnimalsRunManager::UpdateDesiredFrameState() {
  // A late frame doesn't turn the count back: after extrapolating to 53, a real frame 51 leaves
  // FrameId at 53.
  FrameId = std::max(FrameId, desiredFrameState->frameid());
  FixUpdateEventFrameData();
  FixUpdateAthletePos();
  FixUpdateAthleteOther();
  FixedUpdateInteractUnit();
  FixedUpdateEventTrigger();
  CheckLandingAnimEvent();
  if (operateView) operateView->FixedUpdateOperate();
  if (animalsRunUIContent) {
    animalsRunUIContent->UpdateRunCampAnimalsTip(animalsDistanceDic);
    animalsRunUIContent->UpdateFrameEntity(desiredFrameState->unitstatemap());
  }
  Listener.OnDesiredFrameUpdate(desiredFrameState->unitstatemap());
}

void AnimalsRunManager::FixUpdateEventFrameData() {
  // The check for IsRunning makes the start happen once, even if the first frame seen is far
  // beyond the start frame, as it is for a player who joins late.
  if (desiredFrameState->frameid() > GameCoreSetting::RunStartFrame() && !IsRunning()) {
    CoreState = GameCoreState::Running;
    // Hides the power that InitAnimalEffect showed before the start.
    for (const auto& [unitId, athlete] : GetAthleteCoreData().Units) athlete.Mono->HideRacePower();
    core::Reg::EventDispatcher().DispatchEvent(core::AppEventType::Start_Run, 0);
    core::AudioController::PlayGameBgm();
  }
  for (const response::UnitStateEntry& entry : desiredFrameState->unitstatemap()) {
    const AthleteUnitFullData athlete = GetAthleteCoreData().GetFullData(entry.key());
    if (!athlete.Data) continue;
    if (athlete.Model)
      athlete.Model->ChangeRunType(static_cast<RunType>(entry.value().sprintstate()));
    athlete.Data->FovState = entry.value().fovstate();
  }
  RacingEventManager::Instance().CheckChangeEventState(FrameId);
}

void AnimalsRunManager::FixUpdateAthletePos() {
  const VertexPath* path = GetCurrentPath();
  if (!path) return;
  for (const response::UnitStateEntry& entry : desiredFrameState->unitstatemap()) {
    const response::UnitState& state = entry.value();
    const AthleteUnitFullData athlete = GetAthleteCoreData().GetFullData(entry.key());
    // Finished athletes are left out, so that frames don't interfere with their movement behind
    // the finish.
    if (!athlete.Data || athlete.Data->ReachedFinish) continue;
    const auto distance = static_cast<float>(state.distanceall());
    // The distance is turned into a time on the path and limited to 0 to 1: 50 on a track of
    // length 200 gives 0.25, and 210 gives 1.
    Vector3 angles = engine::ToEuler(
        path->GetRotation(engine::Clamp01(distance / path->GetLength()), GetEndOfPath()));
    // Removes the roll, so that athletes stay upright where the track leans sideways.
    angles.z = 0;
    GameCoreRunning::UpdateNextScale(athlete, static_cast<float>(state.addmodelsize()));
    GameCoreRunning::UpdateNextPosition(
        athlete, Vector3(state.x(), state.y(), state.z()),
        state.has_trackcenterpoint() ? CoreDataUtil::ToVector3(state.trackcenterpoint())
                                     : athlete.Data->NextTrackCenter,
        engine::FromEuler(angles), static_cast<float>(state.speedprogressstate().progressvalue()));
    if (isJoining) GameCoreRunning::Jump(athlete);
  }
}

void AnimalsRunManager::FixUpdateAthleteOther() {
  for (const response::UnitStateEntry& entry : desiredFrameState->unitstatemap()) {
    const response::UnitState& state = entry.value();
    const AthleteUnitFullData athlete = GetAthleteCoreData().GetFullData(entry.key());
    if (!athlete.Data) continue;
    // Finished athletes are included, so the interface gets a distance for each known athlete in
    // the frame.
    animalsDistanceDic[entry.key()] = static_cast<float>(state.distanceall());
    // The frame reports a finish again and again; CompleteAnimalAdd acts on the first report.
    if (state.isfinish()) {
      CompleteAnimalAdd(athlete);
    } else {
      CheckEffectState(state);
      // True if the athlete had finished, perhaps just by extrapolation, but this frame says that
      // it is still running. Read before StartRun, so that the call can't affect the answer, and
      // used to tell the controls that the run goes on.
      const bool runsOn = athlete.Data->ReachedFinish;
      GameCoreRunning::StartRun(athlete);
      if (runsOn && operateView) operateView->OnRunResumed(athlete);
    }
    if (!athlete.Model) continue;
    // Finished athletes lose their skill state. For the others, a frame without one leaves the
    // last state in place.
    if (athlete.Data->ReachedFinish) {
      athlete.Model->ChangeSkillType(SkillFlagType::None, 0);
    } else if (state.has_naturalskilldurationstate()) {
      const int phase = state.naturalskilldurationstate().naturalskillstate();
      athlete.Model->ChangeSkillType(static_cast<SkillFlagType>(phase), 0);
    }
  }
}

void AnimalsRunManager::CheckEffectState(const response::UnitState& unitState) {
  for (const response::SkillAndBuffState& state : unitState.skillbuffstate()) {
    // The effect goes to the athlete named by triggerid, which need not be the unit whose entry
    // lists it.
    const AthleteUnitFullData athlete = GetAthleteCoreData().GetFullData(state.triggerid());
    if (!athlete.Data) continue;
    // Recorded for all types, including those that the switch does nothing with, so that a later
    // gap or lost connection can be compared with what lasted before.
    lasting.Note(state);
    switch (static_cast<EffectStateType>(state.statetype())) {
      case EffectStateType::Skill:
        // Other kinds of skill are recorded above but not triggered here.
        if (core::RewardData{state.skillid()}.GetMainType() == core::ResMainType::InherentSkill) {
          GameCoreRunning::TriggerEffectSkill(state, athlete);
        }
        break;
      case EffectStateType::Item:
        GameCoreRunning::TriggerEffectItem(state, athlete);
        break;
      case EffectStateType::Operate:
        GameCoreRunning::TriggerEffectOperate(state, athlete);
        break;
      case EffectStateType::Buff:
        break;
    }
  }
  // Unlike the effects, the tips belong to the unit whose entry this is.
  const auto mono = GetAthleteCoreData().GetFullData(unitState.entitynumber()).Mono;
  if (mono) mono->UpdateUnitTips(unitState);
}

void AnimalsRunManager::CompleteAnimalAdd(const AthleteUnitFullData& athlete) {
  // Keeps the finish from being played again with each further frame.
  if (athlete.Data->ReachedFinish) return;
  GameCoreRunning::ReachedFinish(athlete);
  GameCoreRunning::StopAllState(athlete);
  // Someone who joins or returns after the finish sees the athlete already standing behind it, not
  // the run to it.
  if (isJoining) {
    GameCoreRunning::PlaceBehindFinish(athlete, GetPathEndDirection());
  } else {
    GameCoreRunning::DoRunFinish(athlete, GetPathEndDirection());
  }
  if (animalsRunUIContent) animalsRunUIContent->OnReachFinish(athlete);
  if (operateView) operateView->OnReachFinish(athlete);
}

namespace {

// Copies each field, because plain assignment would reallocate the positions in each frame.
void TakeState(response::SpecialObject& to, const response::SpecialObject& from) {
  to.set_id(from.id());
  to.set_modelid(from.modelid());
  to.set_status(from.status());
  to.set_movespeed(from.movespeed());
  to.set_distanceall(from.distanceall());
  // A face or position missing from the frame leaves the earlier value in place.
  if (from.has_face()) {
    CoreDataUtil::SetValue(*to.mutable_face(), CoreDataUtil::ToVector3(from.face()));
  }
  if (from.has_worldpos()) {
    CoreDataUtil::SetValue(*to.mutable_worldpos(), CoreDataUtil::ToVector3(from.worldpos()));
  }
}

}  // namespace

void AnimalsRunManager::FixedUpdateInteractUnit() {
  for (const response::SpecialObjectEntry& entry : desiredFrameState->specialobjectmap()) {
    // A finished object takes no more updates, even if the server still lists it.
    if (GetInteractCoreData().IsFinish(entry.key())) continue;
    const response::SpecialObject& object = entry.value();
    const InteractUnitFullData unit = GetInteractCoreData().GetFullData(entry.key());
    unit.Data->Status = static_cast<response::ObjectStatus>(object.status());
    if (object.has_worldpos()) {
      // Objects have no separate track center, so their position serves as both.
      unit.Data->NextPos = unit.Data->NextTrackCenter = CoreDataUtil::ToVector3(object.worldpos());
    }
    if (object.has_face()) {
      unit.Data->NextFrameQuaternion = engine::LookRotation(CoreDataUtil::ToVector3(object.face()));
    }
    if (isJoining) GameCoreRunning::Jump(unit);
    // The data above is kept up to date even for an object without a model.
    if (!unit.Model) continue;
    TakeState(unit.Model->Data, object);
    unit.Model->UpdateItemInternal();
  }
}

void AnimalsRunManager::FixedUpdateEventTrigger() {
  // Extrapolated frames have no triggers left, and skipped frames went through ApplyMissedEvent,
  // so each trigger is handled once.
  for (const response::EventTrigger& trigger : desiredFrameState->eventtrigger()) {
    ServerEventHandler::EventByServer(trigger);
    ServerEffectHandler::EffectsByServer(trigger);
  }
}

void AnimalsRunManager::CheckLandingAnimEvent() {
  if (landingTriggered || !GameCameraManager::IsPresentFrame(FrameId)) return;
  // Set before the loop, so the animation is started once per race. Athletes without a model at
  // that moment go without it.
  landingTriggered = true;
  for (const auto& [unitId, athlete] : GetAthleteCoreData().Units) {
    if (athlete.Mono && athlete.Model) athlete.Mono->DoLandingAnim(*athlete.Model);
  }
}

void AnimalsRunManager::OnUpdate() {
  // Units move just while the race runs, but the controls and the ranking below are also updated
  // before and after.
  if (IsRunning()) {
    for (const auto& [unitId, athlete] : GetAthleteCoreData().Units)
      GameCoreRunning::BattleCoreUpdate(athlete);
    for (const auto& [unitId, object] : GetInteractCoreData().Units)
      GameCoreRunning::BattleCoreUpdate(object);
  }
  if (operateView) operateView->OnUpdateOperate();
  if (animalsRunUIContent) animalsRunUIContent->UpdateRankSlideLerp();
}

void AnimalsRunManager::StopGame(const core::EventStopGame&) {
  if (CoreState == GameCoreState::End) return;
  // Set first, so that a second stop event does nothing and no further fixed update handles a
  // frame.
  CoreState = GameCoreState::End;
  CloseQuestion();
  // Sent before StopAllEntity marks all athletes as finished, while their states are still as the
  // race left them.
  GameAnalyzer::SendRunReport();
  StopAllEntity();
  if (animalsRunUIContent) animalsRunUIContent->OnStopGame();
  if (const auto announcer = BroadcastCore::Instance()) announcer->StopBroadcastAudio();
}

void AnimalsRunManager::StopAllEntity() {
  for (const auto& [unitId, athlete] : GetAthleteCoreData().Units) {
    GameCoreRunning::ReachedFinish(athlete);
    GameCoreRunning::StopAllAnim(athlete);
    GameCoreRunning::StopAllState(athlete);
  }
}

// Called when the race stops and when the result arrives, as there is then no race left to leave.
// Does nothing if the question was never asked.
void AnimalsRunManager::CloseQuestion() {
  if (quitQuestion) quitQuestion->Close();
}

namespace {

// Whether leaving now ranks the player last. In ranked modes it does, until all of the player's
// athletes have finished.
bool WouldRankLast(const AthleteCoreData& athletes) {
  const auto data = GameFlowManager::Instance().GetGameData();
  // Without room details the mode is unknown, so no warning is given.
  if (!data || !data->RoomDetail) return false;
  const CompetitionType type = data->RoomDetail->GetCompetitionType();
  const bool hasPlaces = type == CompetitionType::SinglePvp || type == CompetitionType::Arena ||
                         type == CompetitionType::RelayRace;
  // One unfinished athlete is enough: with two athletes, one of them finished, leaving still ranks
  // the player last.
  return hasPlaces && std::ranges::any_of(athletes.PlayerUnits,
                                          [&](int unitId) { return !athletes.IsFinish(unitId); });
}

}  // namespace

void AnimalsRunManager::QuitClick() {
  core::CommonMsgDialogCtx ctx;
  ctx.Msg = engine::Localise("confirm_quit_game");
  // Decided when the question opens; the text doesn't change if an athlete finishes while it is
  // shown.
  if (WouldRankLast(GetAthleteCoreData()))
    ctx.Msg += "\n" + engine::Localise("info_quit_game_last");
  ctx.BtnTxtPositive = engine::Localise("ui_leave");
  ctx.BtnTxtNegative = engine::Localise("ui_stay");
  // Captures nothing, so the action doesn't depend on this manager still existing.
  ctx.PositiveAction = [] { GameFlowManager::Instance().QuitGame(); };
  // Kept so that CloseQuestion can close the dialog without an answer.
  quitQuestion = core::Open<core::CommonMsgDialog>(std::move(ctx));
}

}  // namespace racer::race
