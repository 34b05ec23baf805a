#include "home/beat_run/player_controller.h"

#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "home/beat_run/beat_run_audio_controller.h"
#include "home/beat_run/beat_run_battle_manager.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"

namespace racer::home {

RACER_COMPONENT(PlayerController);

using engine::Time;
using engine::Vector3;

void PlayerController::Setup(roster::SoldierRunBase& runner) {
  runBase = &runner;
  targetPosition = GetTransform().GetLocalPosition();
  moveSpeed = static_cast<float>(BeatRunConstant::BeatRunGameConfig.PlayerSpeed);
  targetPosition.z -= GetDistanceInStep();
}

// Returns the distance covered since the last fixed step.
float PlayerController::GetDistanceInStep() const {
  return moveSpeed * Time::FixedStep * Time::FixedFraction();
}

engine::Transform& PlayerController::GetHeadTop() const { return runBase->headTop->GetTransform(); }

void PlayerController::OnFixedUpdate() { targetPosition.z += moveSpeed * Time::FixedStep; }

void PlayerController::OnUpdate() {
  if (Time::GetScale() == 0) return;
  Steer();
  FollowMusic();
  Move();
  Animate();
  changeAnimCd += Time::Delta();
}

// The first finger steers. When it is lifted, the next one takes over without a jump.
void PlayerController::Steer() {
  constexpr float Edge = 4;
  const auto& touches = engine::Input::GetTouches();
  if (touches.empty()) return;
  const engine::Touch& touch = touches.front();
  using Phase = engine::TouchPhase;
  const bool isNew = touch.phase == Phase::Began || touch.finger != finger;
  if (isNew && touch.phase < Phase::Ended) {
    isDragging = true;
    finger = touch.finger;
    dragStartPosition = touch.position.x;
  } else if (touch.phase == Phase::Moved && isDragging) {
    const float way = (touch.position.x - dragStartPosition) * dragSensitivity;
    targetPosition.x = std::clamp(GetTransform().GetLocalPosition().x + way, -Edge, Edge);
    dragStartPosition = touch.position.x;
  } else if (touch.phase == Phase::Ended || touch.phase == Phase::Canceled) {
    isDragging = false;
  }
}

// Game time falls behind the music with each hitch and pause. The runner catches up smoothly.
void PlayerController::FollowMusic() {
  constexpr float Share = 0.2f;  // the part of the gap that closes in each frame
  const auto audio = BeatRunAudioController::Instance();
  const auto songTime = audio ? audio->GetSongTime() : std::nullopt;
  if (!songTime) return;
  const float shown = targetPosition.z + GetDistanceInStep();
  targetPosition.z += (static_cast<float>(*songTime) * moveSpeed - shown) * Share;
}

void PlayerController::Move() {
  constexpr float Share = 0.8f;  // the part of the way to the side that is covered in each frame
  const Vector3 place = GetTransform().GetLocalPosition();
  GetTransform().SetLocalPosition({place.x + (targetPosition.x - place.x) * Share, targetPosition.y,
                                   targetPosition.z + GetDistanceInStep()});
}

void PlayerController::Animate() {
  constexpr float FreeWay = 3, RestTime = 0.1f;
  const auto run = BeatRunBattleManager::Instance();
  if (!run || state == PlayerState::Run || changeAnimCd <= RestTime) return;
  const float next = run->GetNextBeatZ();
  if (next - GetTransform().GetLocalPosition().z <= FreeWay) return;
  runBase->anim->Run();
  state = PlayerState::Run;
}

void PlayerController::Hit() {
  changeAnimCd = 0;
  if (state != PlayerState::Run) return;
  runBase->anim->Sprint();
  state = PlayerState::Hit;
}

}  // namespace racer::home
