/*
 * Turns the athletes of a finished race into a podium scene, in one of three stagings: the whole
 * ranking, the tracked athlete alone, or the player's own athletes. The stagings share one path:
 * set the light, publish which podium the track scene shows, pose the athletes through their base
 * transforms and fly the finish camera in. Ranks and power come from the finish result, and power
 * levels from the battle room, so this data must still be there when a staging starts.
 */
#include "race/results/running_camp_manager.h"

#include "core/events/event_bus.h"
#include "core/screen/camera_fit.h"
#include "core/settings/game_config.h"
#include "engine/base/find_value.h"
#include "race/athlete/athlete_runner.h"
#include "race/effects/game_effect_manager.h"
#include "race/flow/game_flow_manager.h"
#include "race/room/battle_room_manager.h"
#include "race/stage/race_cameras.h"
#include "race/stage/track_map.h"
#include "race/units/game_core_manager.h"
#include "race/units/head_widgets.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

using engine::Ease;
using engine::Transform;
using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(CampManager);
RACER_COMPONENT(RunningCampManager);

namespace {

constexpr const char *Wins = "FinishMatch", *Loses = "Lose", *Waits = "Idle";
constexpr float TopThreeView = 35, PlayerThreeView = 46;  // fields of view in degrees
const Vector3 PlayerSunDegrees(-210, 30, 0);

AthleteCoreData& Athletes() { return GameCoreManager::Instance().AthleteData; }

// The ranks of the race that has just ended; null if there is no result.
const engine::OrderedMap<std::int32_t, pb::RankResult>* FindRanks() {
  const auto data = GameFlowManager::Instance().GetGameData();
  return data && data->FinishResult ? &data->FinishResult->AllRankResult : nullptr;
}

// Pose uses both pointers without a check, so the stagings test this first and skip an athlete
// that fails.
bool IsStaged(const AthleteUnitFullData& athlete) { return athlete.Mono && athlete.Model; }

void SpreadFlowers(Transform& place) {
  GameEffectManager::Instance().ShowEffect("spread_flowers", {}, &place.GetObject());
}

}  // namespace

// The singleton may hold another kind of CampManager. The cast then gives null, just as it does
// when there is no manager.
RunningCampManager* RunningCampManager::InsRunning() {
  auto* const podium = dynamic_cast<RunningCampManager*>(Instance().Get());
  return podium && podium->GetObject().IsActiveInHierarchy() ? podium : nullptr;
}

void RunningCampManager::SetDirLight(Vector3 degrees, Vector3 position) {
  mainDirLight->color = mainDirLightColor;
  mainDirLight->shadowStrength = 0.3f;
  mainDirLight->GetTransform().SetEuler(degrees);
  mainDirLight->GetTransform().SetPosition(position);
}

void RunningCampManager::Pose(const AthleteUnitFullData& athlete, Vector3 position, Vector3 degrees,
                              const char* state) const {
  AthleteRunner& model = *athlete.Model;
  // A tween still running from the race would move the model away from its pose.
  Tween::KillAll(model.GetObject());
  // The facing should follow from the angles of the base, not from how the body was last turned in
  // the race.
  model.body->GetTransform().SetLocalRotation({1, 0, 0, 0});
  Transform& base = athlete.Mono->GetBaseTransform();
  base.SetLocalPosition(position);
  base.SetLocalEuler(degrees);
  model.anim->Play(state);
}

void RunningCampManager::ShowPower(const AthleteUnitFullData& athlete) const {
  constexpr float Scale = 1.5f;
  const int unitId = athlete.Data->UnitId;
  const auto* ranks = FindRanks();
  const auto* const info = engine::FindValue(BattleRoomManager::Room().Animals, unitId);
  // The power comes from the result and its level from the room, so an athlete missing from either
  // gets no rating.
  if (!ranks || !ranks->contains(unitId) || !info) return;
  athlete.Mono->GetPowerTip().ShowPower(ranks->at(unitId).power() / core::GameConfig::INT_HUNDRED,
                                        info->powerlv(), Scale);
}

void RunningCampManager::HideOthers(const std::vector<int>& shown) const {
  for (const auto& [unitId, athlete] : Athletes().Units) {
    const bool isShown = std::ranges::find(shown, unitId) != shown.end();
    if (athlete.Mono && !isShown) athlete.Mono->GetObject().SetActive(false);
  }
}

// Lets the camera fly in from the side.
void RunningCampManager::ShowFinishCamera(Transform* followTarget, Vector3 cameraPos,
                                          Vector3 cameraRot, float fieldOfView) const {
  constexpr float Seconds = 1;
  const auto cameras = GameCameraManager::Instance();
  if (!cameras) return;
  cameras->ChangeCamera(GameCameraType::FinishMatchCamera);
  engine::Camera& camera = *cameras->GetCurrentUseCamera();
  camera.Require<core::VertMinusCameraFov>().designTimeVerticalFieldOfView = fieldOfView;
  // The parent is set first because the positions and angles below are local, that is, relative to
  // the athlete. With no target the camera keeps its present parent.
  if (followTarget) camera.GetObject().SetParent(&followTarget->GetObject(), false);
  // The flight starts from this place in all stagings. For the top three, x goes from -7 to 0.05
  // and z from 18 to 16 within a second, while the height stays at 4.6.
  camera.GetTransform().SetLocalPosition({-7, 4.6f, 18});
  camera.GetTransform().SetLocalEuler({20, 180, 0});
  Tween::LocalMove(camera, cameraPos, Seconds).SetEase(Ease::OutCubic);
  Tween::LocalRotate(camera, cameraRot, Seconds).SetEase(Ease::OutCubic);
}

void RunningCampManager::ShowTopThreeAndOtherAnimal() {
  SetDirLight({119, -18, 0}, {0, 0, 30.9f});
  core::Bus().Publish(EventTrackMapPodiumChange{HomeMapPodiumType::TopThree});
  const auto* ranks = FindRanks();
  if (!ranks) return;
  for (const auto& [unitId, result] : *ranks) {
    const AthleteUnitFullData athlete = Athletes().GetFullData(unitId);
    if (!IsStaged(athlete)) continue;
    ShowPower(athlete);
    // Both indices are unsigned. With three winner places, rank 5 gives place 4 and other 1, so it
    // takes OtherPos[1]. For rank 2, place is 1 and other wraps to a huge number, which does no
    // harm because the winner branch comes first. An athlete beyond the end of both lists is not
    // posed and stays where it is.
    const std::size_t place = result.rank() - 1, other = place - topThreePos.size();
    const bool isWinner = place < topThreePos.size();
    athlete.Mono->GetHeadTop().SetLocalScale(isWinner ? winnerPlates : plates);
    if (isWinner) {
      Pose(athlete, topThreePos[place], Vector3(0), Wins);
      athlete.Mono->GetContent().SetLocalScale(winnerScale);
      athlete.Mono->PlaceHeadTop(winnerPlatesPos);
    } else if (other < std::min(OtherPos.size(), OtherRotation.size())) {
      Pose(athlete, OtherPos[other], OtherRotation[other], Waits);
    }
    // The winner alone gets the camera and the flowers. If no staged athlete has rank 1, the
    // camera does not change.
    if (result.rank() != 1) continue;
    Transform& winner = athlete.Mono->GetBaseTransform();
    ShowFinishCamera(&winner, {0.05f, 4.6f, 16}, {20, 180, 0}, TopThreeView);
    SpreadFlowers(winner);
  }
}

void RunningCampManager::ShowPlayerOnly(bool success) {
  SetDirLight(PlayerSunDegrees, Vector3(0));
  core::Bus().Publish(EventTrackMapPodiumChange{HomeMapPodiumType::PlayerOnly});
  const int tracked = GameCoreManager::Instance().GetTrackedUnit();
  // Done before the check below, so the others disappear even if the tracked athlete cannot be
  // staged.
  HideOthers({tracked});
  const AthleteUnitFullData athlete = Athletes().GetFullData(tracked);
  if (!IsStaged(athlete)) return;
  athlete.Mono->HidePlayerTag();
  Pose(athlete, {0, 0, -199}, Vector3(0), success ? Wins : Loses);
  Transform& base = athlete.Mono->GetBaseTransform();
  ShowFinishCamera(&base, {-0.4f, 2.3f, 7}, {15, 180, 0}, TopThreeView);
  SpreadFlowers(base);
}

void RunningCampManager::ShowPlayerThree(bool success) {
  SetDirLight(PlayerSunDegrees, Vector3(0));
  core::Bus().Publish(EventTrackMapPodiumChange{HomeMapPodiumType::PlayerOnly});
  core::Bus().Publish(EventTrackMapMaterialChange{success ? successMaterial : failMaterial});
  std::vector<int> own(Athletes().PlayerUnits.begin(), Athletes().PlayerUnits.end());
  // Sorting ties the places to the unit ids. Units 7, 3 and 5 become 3, 5 and 7, so unit 3 stands
  // at selfThreePos[0].
  std::ranges::sort(own);
  HideOthers(own);
  Transform* first = nullptr;
  for (std::size_t i = 0; i < own.size(); ++i) {
    const AthleteUnitFullData athlete = Athletes().GetFullData(own[i]);
    // The index still advances, so a skipped athlete leaves its place empty and the next one does
    // not move up.
    if (!IsStaged(athlete)) continue;
    athlete.Mono->HidePlayerTag();
    // The camera and the flowers go to the first athlete that can be staged, which need not be
    // own[0].
    if (!first) first = &athlete.Mono->GetBaseTransform();
    athlete.Mono->GetHeadTop().SetLocalScale(0.6f);
    if (i < std::min(selfThreePos.size(), selfThreeRotation.size())) {
      Pose(athlete, selfThreePos[i], selfThreeRotation[i], success ? Wins : Loses);
    }
    ShowPower(athlete);
  }
  ShowFinishCamera(first, {0, 2.9f, 7.6f}, {21, 180, 0}, PlayerThreeView);
  if (success && first) SpreadFlowers(*first);
}

}  // namespace racer::race
