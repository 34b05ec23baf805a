/*
 * Films the race from the presentation of the athletes to the finish. GameCameraManager sets up
 * its cameras, then switches them by type and lets the blender move the picture from one virtual
 * camera to the next. The running cameras follow a target on the tracked athlete, with offsets
 * from the server's table. Before the start, either GameCameraPresent shows the table's two shots
 * or GameCameraParade computes its own flight along the row. Both lead to the
 * PlayerFollowLockFacing camera, so the running cameras need their Setup before the presentation
 * ends.
 */
#include "race/stage/race_cameras.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/loop/time.h"
#include "engine/task/waits.h"
#include "net/config/boot_config_manager.h"
#include "race/room/battle_room_manager.h"
#include "race/stage/game_maps.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"

namespace racer::race {

using engine::Time;
using engine::Vector2;
using engine::Vector3;

RACER_COMPONENT(GameCameraPlayerFollow);
RACER_COMPONENT(GameCameraPlayerLockAngle);
RACER_COMPONENT(GameCameraParade);
RACER_COMPONENT(GameCameraPresent);
RACER_COMPONENT(CameraBlendListener);
RACER_COMPONENT(GameCameraManager);

namespace {

// The table must have an entry for the type. For the presentation's shots, HasPresentShots tells
// whether it does.
const net::GameCameraData& GetData(GameCameraType type) {
  return net::BootConfigManager::Battle->MapCameraCfg.CameraDataDict.at(type);
}

// Whether the server's table has shots that present the athletes. If not, the GameCameraParade
// presents them.
bool HasPresentShots() {
  const auto& cameras = net::BootConfigManager::Battle->MapCameraCfg.CameraDataDict;
  return cameras.contains(GameCameraType::PreMatchPresentAll) &&
         cameras.contains(GameCameraType::PreMatchPresentAllSecond);
}

Vector3 ToVector3(const net::Vector3Data& data) { return {data.X, data.Y, data.Z}; }

// Can return null, which callers have to check.
const AthleteUnitMono* FindAthlete(int unitId) {
  return GameCoreManager::Instance().AthleteData.GetFullData(unitId).Mono.Get();
}

const AthleteUnitMono* FindTracked() {
  return FindAthlete(GameCoreManager::Instance().GetTrackedUnit());
}

// Null unless a race is running, so it is missing both before the start and after the end.
const response::UnitState* FindTrackedState() {
  const auto race = AnimalsRunManager::Instance();
  if (!race || !race->IsRunning()) return nullptr;
  return FindUnitState(race->GetUnitStateMap(), GameCoreManager::Instance().GetTrackedUnit());
}

// Whether the finish is near in a tall window, where leaders in other lanes would be off the
// screen.
bool IsTallFinish(const engine::Camera& camera) {
  constexpr float FinishMeters = 50;
  const response::UnitState* state = FindTrackedState();
  const auto* const maps = core::Context::FindService<GameMaps>();
  const MapData* const map = maps ? maps->GetMapData(BattleRoomManager::Room().MapId) : nullptr;
  // On a map of 400 m, this holds from beyond 350 m. An unknown map counts as not near the finish.
  return camera.GetAspect() < 1 && state && map &&
         state->distanceall() > map->MapLength - FinishMeters;
}

}  // namespace

void GameCameraRunning::OnCreated() {
  virtualCamera = GetComponent<engine::VirtualCamera>();
  core::Bus().Subscribe<core::EventChangeFollow>(
      engine::Bind<&GameCameraRunning::ChangeCameraFollow>(this));
}

void GameCameraRunning::Setup() {
  // Comes first, so that the camera stays off if there is no athlete to follow.
  DisableCamera();
  const AthleteUnitMono* athlete = FindTracked();
  if (!athlete) return;
  const net::GameCameraData& data = GetData(cameraType);
  const Vector3 initialPos = ToVector3(data.InitialPos);
  engine::Transform& target = GetTarget(*athlete);
  // Starts at the final place instead of gliding there from wherever the object was.
  GetTransform().SetPosition(target.ToWorld(initialPos));
  virtualCamera->followOffset = GetFollowOffset(initialPos, *athlete);
  // Values that the table leaves out keep what the component already has. The same goes for a
  // field of view of 0.
  if (data.PosDamping) virtualCamera->positionDamping = ToVector3(*data.PosDamping);
  if (data.AngleDamping) virtualCamera->angleDamping = ToVector3(*data.AngleDamping);
  virtualCamera->follow = virtualCamera->lookAt = &target;
  if (data.InitialFov > 0) virtualCamera->fieldOfView = data.InitialFov;
  GetTransform().LookAt(target.ToWorld(virtualCamera->lookAtOffset));
}

void GameCameraRunning::ChangeCameraFollow(const core::EventChangeFollow& event) {
  const AthleteUnitMono* athlete = FindAthlete(event.UintId);
  // Only the target changes. Offset and damping stay as Setup left them.
  if (athlete) virtualCamera->follow = virtualCamera->lookAt = &GetTarget(*athlete);
}

// Widens the view while the athlete is fast.
void GameCameraRunning::OnLateUpdate() {
  if (cameraType != GameCameraType::PlayerFollowLockAngle || !virtualCamera->IsEnabled()) return;
  const auto& core = GameCoreManager::Instance();
  const auto data = core.AthleteData.GetFullData(core.GetTrackedUnit()).Data;
  const float target = data && data->FovState == 1 ? GameCoreSetting::FovMaxScale() : 1;
  // Covers a share of the remaining way that equals the frame time, which is about 63 % of it
  // after one second.
  virtualCamera->zoomScale = engine::Lerp(virtualCamera->zoomScale, target, Time::Delta());
}

engine::Transform& GameCameraPlayerFollow::GetTarget(const AthleteUnitMono& athlete) const {
  return athlete.GetCameraFollow();
}

// Converts initialPos, which assumes that the athlete faces −x, as all athletes do at the start.
Vector3 GameCameraPlayerFollow::GetFollowOffset(Vector3 initialPos,
                                                const AthleteUnitMono& athlete) const {
  const float yaw = glm::radians(athlete.GetBaseTransform().GetEuler().y);
  // Turns only the horizontal part and keeps its length. A yaw of 0 swaps x and z, and a yaw of 90
  // degrees keeps x and negates z.
  return {initialPos.x * std::sin(yaw) + initialPos.z * std::cos(yaw), initialPos.y,
          initialPos.x * std::cos(yaw) - initialPos.z * std::sin(yaw)};
}

void GameCameraPlayerFollow::Setup() {
  GameCameraRunning::Setup();
  // The offset at normal distance. Each frame scales this one afresh, because scaling followOffset
  // itself would add up the factors.
  ownOffset = virtualCamera->followOffset;
  lookDrift = virtualCamera->lookAtOffset;
  const engine::Transform* target = virtualCamera->follow.Get();
  // There is no target if no athlete was found above.
  if (!target) return;
  virtualCamera->followOffset =
      ownOffset * GetDistance(*GameCameraManager::Instance()->GetCurrentUseCamera(), false);
  // The base class placed the camera at the normal distance, so it has to move to the scaled one.
  GetTransform().SetPosition(target->ToWorld(virtualCamera->followOffset));
}

void GameCameraPlayerFollow::OnUpdate() {
  // Does nothing while another camera is shown, because the angle to the athlete is meaningless
  // then.
  const auto manager = GameCameraManager::Instance();
  if (!virtualCamera->lookAt || !manager || !manager->IsShown(*virtualCamera)) return;
  const bool isTallFinish = IsTallFinish(*manager->GetCurrentUseCamera());
  // The order of these steps matters: LookToMiddle reads the length of followOffset and the
  // lookDrift that DriftLook has just moved.
  virtualCamera->followOffset =
      ownOffset * GetDistance(*manager->GetCurrentUseCamera(), isTallFinish);
  DriftLook();
  LookToMiddle(isTallFinish, *manager->GetCurrentUseCamera());
}

// Returns half of the picture's width at a distance of one meter.
float GameCameraPlayerFollow::GetHalfWidth(const engine::Camera& camera) const {
  // A field of view of 60 degrees and an aspect of 0.5 give 0.577 * 0.5, about 0.29 m.
  return std::tan(glm::radians(virtualCamera->fieldOfView) / 2) * camera.GetAspect();
}

// Returns the distance to the athlete as a factor on the normal distance.
float GameCameraPlayerFollow::GetDistance(const engine::Camera& camera, bool isTallFinish) {
  const AthleteUnitMono* own = FindTracked();
  if (!own) return 1;
  const response::UnitState* state = FindTrackedState();
  const auto& core = GameCoreManager::Instance();
  // A missing state alone does not mean the start, because it is also missing after the race.
  // IsFinish tells the two apart.
  const FollowDistance::View view{
      .distance = glm::length(ownOffset),
      .halfWidth = GetHalfWidth(camera),
      .isStart = !state && !core.AthleteData.IsFinish(core.GetTrackedUnit()),
      .isLeading = state && state->rank() == 1,
      .isFinish = isTallFinish};
  const engine::Transform& place = own->GetBaseTransform();
  for (const auto& [unitId, rival] : core.AthleteData.Units) {
    if (rival.Mono.Get() == own) continue;
    const Vector3 way = rival.Mono->GetBaseTransform().GetPosition() - place.GetPosition();
    // Passes the rival's place as metres to the right of and ahead of the own athlete.
    followDistance.Include(view,
                           {glm::dot(way, place.GetRight()), glm::dot(way, place.GetForward())});
  }
  // Advances by the frame time, so this method should run once per frame.
  return followDistance.Update(Time::Delta());
}

void GameCameraPlayerFollow::DriftLook() {
  // The angle between the directions of camera and target. At 0, only the height of an offset
  // remains; at 90 degrees, only its x, which then points along the target's z.
  const float angle =
      glm::radians(GetTransform().GetEuler().y - virtualCamera->lookAt->GetEuler().y);
  const auto turn = [angle](Vector2 offset) {
    return Vector3(std::sin(angle) * std::sin(angle - engine::Pi / 2) * offset.x,
                   std::cos(angle) * offset.y, std::sin(angle) * std::sin(angle) * offset.x);
  };
  const float part = lookOffsetDelta * Time::Delta();
  lookDrift = engine::Lerp(lookDrift, turn(LookOffset), part);
  // Both offsets pull in turn. With small steps, the drift settles about halfway between them.
  lookDrift = engine::Lerp(lookDrift, turn(Vector2(ExLookOffset)), part);
}

void GameCameraPlayerFollow::LookToMiddle(bool isNeeded, const engine::Camera& camera) {
  // Turns only so far that the athlete stays on the screen.
  constexpr float Share = 0.8f, FurthestFromMiddle = 0.6f;
  const auto& core = GameCoreManager::Instance();
  const auto data = core.AthleteData.GetFullData(core.GetTrackedUnit()).Data;
  const AthleteUnitMono* own = FindTracked();
  const engine::Transform& target = *virtualCamera->lookAt;
  // Stays zero when no turn is needed, so that the view eases back below instead of jumping.
  Vector3 way(0);
  if (isNeeded && data && own) {
    const auto toTarget = glm::inverse(target.GetRotation());
    way = data->NextTrackCenter - target.GetPosition();
    way.y = 0;
    // The offset of the look is in the target's own space, so the way has to be turned into it.
    way = toTarget * way * Share;
    // The camera looks at a target that may be beside the athlete. This distance counts as part of
    // the turn.
    const Vector3 lead = toTarget * (target.GetPosition() - own->GetBaseTransform().GetPosition());
    const float turned = lead.x + lookDrift.x;
    // At a distance of 5 m and a half width of 0.3, this is 5 * 0.3 * 0.6 = 0.9 m.
    const float furthest =
        glm::length(virtualCamera->followOffset) * GetHalfWidth(camera) * FurthestFromMiddle;
    // Limits the sum of both turns. With 0.9 m allowed and 0.2 m already turned, way.x may go from
    // −1.1 to 0.7.
    way.x = std::clamp(way.x, -furthest - turned, furthest - turned);
  }
  aside = engine::Lerp(aside, way, Time::Delta());
  virtualCamera->lookAtOffset = lookDrift + aside;
}

engine::Transform& GameCameraPlayerLockAngle::GetTarget(const AthleteUnitMono& athlete) const {
  return athlete.GetContent();
}

void GameCameraParade::Setup() {
  virtualCamera = GetComponent<engine::VirtualCamera>();
  // Kept because Show overwrites the camera's value during the approach.
  fieldOfView = virtualCamera->fieldOfView;
  const AthleteUnitMono* tracked = FindTracked();
  if (!tracked) return;
  forward = tracked->GetBaseTransform().GetForward();
  right = tracked->GetBaseTransform().GetRight();
  const Vector3 own = tracked->GetBaseTransform().GetPosition();
  // Both start at 0, the place of the player's own athlete, so left is never positive and most
  // never negative.
  float left = 0, most = 0;
  for (const auto& [unitId, athlete] : GameCoreManager::Instance().AthleteData.Units) {
    const float side = glm::dot(athlete.Mono->GetBaseTransform().GetPosition() - own, right);
    left = std::min(left, side);
    most = std::max(most, side);
  }
  // With athletes at −4, 0 and 2 m, the center is 1 m to the left of the own athlete, halfWidth is
  // 3 and ownPlace is 1.
  center = own + right * (left + most) / 2.0f;
  halfWidth = (most - left) / 2;
  ownPlace = -(left + most) / 2;
  EnableCamera();
  Show(GetFall(0));
}

void GameCameraParade::EnableCamera() {
  // A walkSeconds of 0 marks the flight as not planned, so OnLateUpdate plans it anew.
  passed = walkSeconds = 0;
  // GameCameraPresent uses the opposite condition, so that only one of the two films the
  // presentation.
  virtualCamera->SetEnabled(!HasPresentShots());
}
void GameCameraParade::DisableCamera() { virtualCamera->SetEnabled(false); }

// Shows the whole row of athletes: from the front, or from beside the track in a tall window, where
// the athletes would be tiny from the front.
GameCameraParade::Shot GameCameraParade::GetFall(float way) const {
  constexpr float Margin = 0.9f, WidestAspect = 1.4f;
  const float aspect = GameCameraManager::Instance()->GetCurrentUseCamera()->GetAspect();
  const bool isTall = aspect < 1;
  const float turn = glm::radians(isTall ? 104.0f : 0), height = isTall ? 5.8f : 2;
  // Places the camera on a circle through both ends of the row. The row fills the width of the
  // picture from every point of this circle.
  const float slope = std::tan(glm::radians(fieldOfView) / 2);
  // The horizontal angle of the picture. The limit on the aspect keeps the camera from coming ever
  // closer in a wide window.
  const float angle = 2 * std::atan(slope * std::min(aspect, WidestAspect));
  // The minimum keeps a distance even for a single athlete, whose row has no width.
  const float half = std::max(halfWidth, 2.0f) + Margin;
  // For half = 3 m and an angle of 60 degrees, the radius is 3.46 m. From the front, the camera
  // ends 5.2 m before the row. It starts on a circle that is a tenth larger.
  const float radius = half / std::sin(angle) * engine::Lerp(1.1f, 1, way);
  const Vector3 eye = center + forward * (half / std::tan(angle) + radius * std::cos(turn)) +
                      right * (radius * std::sin(turn));
  // Looks at the point that leaves both ends of the row equally far from the middle of the picture.
  const Vector3 near = center + right * half, far = center - right * half;
  const float toNear = glm::distance(eye, near), toFar = glm::distance(eye, far);
  // Divides the row in the ratio of the two distances, which halves the angle between its ends.
  // With 3 m and 6 m, the point lies a third of the way from the near end.
  return {eye + Vector3(0, height, 0),
          engine::Lerp(near, far, toNear / (toNear + toFar)) + Vector3(0, 1, 0), fieldOfView};
}

// Shows one face after another.
GameCameraParade::Shot GameCameraParade::GetWalk(float way) const {
  constexpr float Distance = 4.2f;
  // The places are metres to the right of the center, as PlanTime chose them.
  const Vector3 place = center + right * engine::Lerp(firstFace, lastFace, way);
  return {place + forward * Distance + Vector3(0, 1.5f, 0), place + Vector3(0, 1.25f, 0),
          fieldOfView};
}

// Approaches the player's athlete from behind and above.
GameCameraParade::Shot GameCameraParade::GetApproach(float way) const {
  constexpr float Behind = 2.4f, Above = 3;
  const auto* running = dynamic_cast<const GameCameraRunning*>(
      GameCameraManager::Instance()->GetCameraBase(GameCameraType::PlayerFollowLockFacing));
  // Without a camera to approach, the last face stays in the picture.
  if (!running) return GetWalk(1);
  const engine::VirtualCamera& end = running->GetVirtualCamera();
  // Nothing of the extra way is left at the end, so that eye, target and field of view match the
  // running camera. Halfway, the eye is still 1.2 m behind and 1.5 m above it.
  const float rest = 1 - way;
  return {running->GetTransform().GetPosition() - forward * (Behind * rest) +
              Vector3(0, Above * rest, 0),
          end.follow->GetPosition() + end.lookAtOffset,
          engine::Lerp(fieldOfView, end.fieldOfView, way)};
}

// Returns the time until the presentation ends.
float GameCameraParade::GetSecondsLeft() {
  const int last = net::BootConfigManager::Battle->MapCameraCfg.PresentFrame.End;
  // Negative once the last frame of the presentation has passed.
  return static_cast<float>(last - AnimalsRunManager::Instance()->GetFrameId()) *
         GameCoreSetting::FrameTimeSeconds();
}

void GameCameraParade::PlanTime() {
  constexpr float Whole = 7;
  // Leaves walkSeconds at 0, so that OnLateUpdate tries again in the next frame.
  if (AnimalsRunManager::Instance()->GetFrameId() == 0) return;
  const float seconds = GetSecondsLeft();
  // With 10 s left, the fall and the approach take 1.8 s each and the walk along all faces 6.4 s.
  // With only 4 s left, they take 0.8 s and 1.4 s, and the 1.8 s between them show just the
  // player's own athlete.
  const bool isWhole = seconds > Whole;
  firstFace = isWhole ? halfWidth : ownPlace;
  lastFace = isWhole ? -halfWidth : ownPlace;
  fallSeconds = isWhole ? 1.8f : 0.2f * seconds;
  approachSeconds = isWhole ? 1.8f : 0.35f * seconds;
  walkSeconds = seconds - fallSeconds - approachSeconds;
}

void GameCameraParade::OnLateUpdate() {
  // The camera is null until Setup has run.
  if (!virtualCamera || !virtualCamera->IsEnabled()) return;
  constexpr float FlightSeconds = 0.9f;  // from the whole row to the first face
  if (walkSeconds <= 0) PlanTime();
  if (walkSeconds <= 0) return;
  passed += Time::Delta();
  // The camera skips ahead if it lags by more seconds than this. It would otherwise still show
  // faces after the start.
  constexpr float Unnoticed = 0.3f;
  // The time that should have passed by the race's frames. If 6 s of a plan of 10 s are left, 4 s
  // are due, and a flight that is only at 3.5 s jumps there. It never jumps back.
  const float due = fallSeconds + walkSeconds + approachSeconds - GetSecondsLeft();
  if (due - passed > Unnoticed) passed = due;
  // Seconds since the walk and since the approach began, negative before that.
  const float walked = passed - fallSeconds, behind = walked - walkSeconds;
  const auto ease = [](float way) {
    return engine::Evaluate(engine::Ease::InOutSine, engine::Clamp01(way));
  };
  Shot shot = GetFall(engine::Clamp01(passed / fallSeconds));
  if (walked > 0) {
    // Holds the first face during the flight to it and spreads the faces over the rest of the
    // walk.
    const Shot walk =
        GetWalk(engine::Clamp01((walked - FlightSeconds) / (walkSeconds - FlightSeconds)));
    const float way = ease(walked / FlightSeconds);
    // Needs no blend of the field of view, since both shots have the same one.
    shot.eye = engine::Lerp(shot.eye, walk.eye, way);
    shot.target = engine::Lerp(shot.target, walk.target, way);
  }
  // Replaces the shot without a blend: the walk looks at the faces from the front, while the
  // approach starts behind the athlete.
  if (behind > 0) shot = GetApproach(ease(behind / approachSeconds));
  Show(shot);
}

void GameCameraParade::Show(const Shot& shot) {
  // The position has to be set first, because LookAt turns the camera from where it stands.
  GetTransform().SetPosition(shot.eye);
  GetTransform().LookAt(shot.target);
  virtualCamera->fieldOfView = shot.fieldOfView;
}

void GameCameraPresent::Setup() {
  DisableCamera();
  const AthleteUnitMono* athlete = FindTracked();
  if (!athlete || !HasPresentShots()) return;
  const engine::Transform& unit = athlete->GetBaseTransform();
  const net::GameCameraData& first = GetData(GameCameraType::PreMatchPresentAll);
  const net::GameCameraData& second = GetData(GameCameraType::PreMatchPresentAllSecond);
  const auto place = [&](engine::VirtualCamera& camera, const net::GameCameraData& data,
                         float height) {
    if (data.InitialFov > 0) camera.fieldOfView = data.InitialFov;
    camera.GetTransform().SetPosition(unit.ToWorld(ToVector3(data.InitialPos)));
    camera.GetTransform().LookAt(unit.GetPosition() + Vector3(0, height, 0));
  };
  // The first shot aims above the ground by the difference in height of the two cameras: heights
  // of 3 and 2 m make 1 m.
  place(*presentAllCamera, first, first.InitialPos.Y - second.InitialPos.Y);
  place(*presentAllSecCamera, second, 0);
  // Only the first shot is switched on here. EnableCamera adds the second later, so that the
  // picture moves from one to the other.
  presentAllCamera->SetEnabled(true);
}

void GameCameraPresent::EnableCamera() { presentAllSecCamera->SetEnabled(HasPresentShots()); }
void GameCameraPresent::DisableCamera() {
  presentAllCamera->SetEnabled(false);
  presentAllSecCamera->SetEnabled(false);
}

void GameCameraPresent::OnCameraSecBlendComplete() {
  // The manager may already be gone when the blend ends.
  if (const auto manager = GameCameraManager::Instance()) {
    manager->ChangeCamera(GameCameraType::PlayerFollowLockFacing);
  }
}

void CameraBlendListener::OnCreated() {
  virtualCamera = GetComponent<engine::VirtualCamera>();
  virtualCamera->BecameLive += engine::Bind<&CameraBlendListener::OnCameraLive>(this);
}

void CameraBlendListener::OnCameraLive() { engine::StartTask(*this, WaitForBlend()); }

engine::Task<> CameraBlendListener::WaitForBlend() {
  do {
    // Waits at least one frame before asking, so that the blend has a chance to begin.
    co_await engine::NextFrame();
  } while (blender->IsBlending());
  // Another camera may have taken over during the blend. The listener must not report then.
  if (blender->GetLive() == virtualCamera.Get()) onBlendComplete();
}

void GameCameraManager::Setup() {
  for (const auto& camera : virtualCameras) camera->Setup();
  // Takes up the cameras that Setup has switched on, before the next line switches again. The
  // presentation's first shot is thus the one to blend from.
  blender->UpdateNow();
  ChangeCamera(GameCameraType::PreMatchPresentAll);
}

void GameCameraManager::ChangeCamera(GameCameraType type) {
  // A repeated call must not restart the camera, since EnableCamera resets the parade's flight.
  // Cut does restart it.
  if (type == CurCameraType) return;
  CurCameraType = type;
  const bool isFinish = type == GameCameraType::FinishMatchCamera;
  // The finish has a render camera of its own, which takes turns with the one that shows the
  // virtual cameras.
  finishMatchCamera->SetEnabled(isFinish);
  renderCamera->SetEnabled(!isFinish);
  for (const auto& camera : virtualCameras) {
    if (camera->cameraType == type) {
      camera->EnableCamera();
    } else {
      camera->DisableCamera();
    }
  }
  blender->UpdateNow();
}

void GameCameraManager::ChangeToRunningCamera() {
  // The other running camera stays if it is already in use.
  if (CurCameraType != GameCameraType::PlayerFollowLockAngle) {
    ChangeCamera(GameCameraType::PlayerFollowLockFacing);
  }
}

void GameCameraManager::Cut() {
  if (GameCameraBase* camera = GetCameraBase(CurCameraType)) {
    // Switching off and on starts the camera afresh, which ChangeCamera would refuse for the
    // current type.
    camera->DisableCamera();
    camera->EnableCamera();
  }
  blender->UpdateNow();
  // Comes after the update, so that a blend which the update starts is ended too.
  blender->EndBlend();
}

GameCameraBase* GameCameraManager::GetCameraBase(GameCameraType type) const {
  // The first camera of the type wins if several share it.
  const auto found = std::ranges::find_if(
      virtualCameras, [&](const auto& camera) { return camera->cameraType == type; });
  return found == virtualCameras.end() ? nullptr : found->Get();
}

engine::Camera* GameCameraManager::GetCurrentUseCamera() const {
  return (CurCameraType == GameCameraType::FinishMatchCamera ? finishMatchCamera : renderCamera)
      .Get();
}

bool GameCameraManager::IsPresentFrame(int frameId) {
  const net::FrameRange& range = net::BootConfigManager::Battle->MapCameraCfg.PresentFrame;
  // Both ends belong to the range: from 10 to 50, frames 10 and 50 count.
  return range.Start <= frameId && frameId <= range.End;
}

}  // namespace racer::race
