/*
 * Runs the scheduled events of a race, one applied frame at a time. Field events are handled
 * first, so a countdown that arrives with a frame can already announce a step in that frame. The
 * countdown is a list of steps with an index and a copy of the last announced step; it ends by
 * dispatching Start_Run.
 */
#include "race/flow/racing_event_manager.h"

#include "core/platform/reg.h"
#include "race/room/battle_room_manager.h"
#include "race/stage/broadcast_core.h"
#include "race/stage/race_cameras.h"
#include "race/units/unit_types.h"

namespace racer::race {

using core::AppEventType;

void RacingEventManager::Initialized() {
  CountDownStateData.clear();
  _countDownState.reset();
  _countDownStateIndex = 0;
}

void RacingEventManager::CheckChangeEventState(int frameIndex) {
  CheckGameState(frameIndex);
  CheckChangeCameraState(frameIndex);
  CheckChangeBroadcastState(frameIndex);
  CheckChangeCountDownState(frameIndex);
}

void RacingEventManager::CheckGameState(int frameIndex) {
  for (const response::FieldEvent& event :
       BattleRoomManager::Instance().TakeFieldEvents(frameIndex)) {
    if (event.eventtype() == static_cast<int>(BattleEventType::RunCountDownEvent)) {
      TakeCountDowns(event);
    }
  }
}

// Restarts the countdown with the steps that the event contains.
void RacingEventManager::TakeCountDowns(const response::FieldEvent& event) {
  Initialized();
  const auto& list = event.countdownlist();
  CountDownStateData.assign(list.begin(), list.end());
  constexpr int last = std::numeric_limits<int>::max() - 1;
  // Capped so that adding 1 cannot overflow. A first step at frame 130 gives 131; an empty list
  // keeps the previous value.
  if (!list.empty()) CountDownStartFrame = std::min(list[0].startframe(), last) + 1;
}

void RacingEventManager::CheckChangeCameraState(int frameIndex) {
  const auto cameras = GameCameraManager::Instance();
  if (cameras && !GameCameraManager::IsPresentFrame(frameIndex)) cameras->ChangeToRunningCamera();
}

void RacingEventManager::CheckChangeBroadcastState(int frameIndex) {
  // Lines are taken even if there is no announcer, and are then dropped.
  while (const auto line = BattleRoomManager::Instance().TakeBroadcast(frameIndex)) {
    if (const auto announcer = BroadcastCore::Instance()) announcer->NewBroadcast(*line);
  }
}

void RacingEventManager::CheckChangeCountDownState(int frameIndex) {
  auto& steps = CountDownStateData;
  // The end frame is inclusive: a step that ends at 60 blocks the next one until frame 61.
  if (steps.empty() || (_countDownState && _countDownState->endframe() >= frameIndex)) return;
  // Skips steps that have ended, for example while the client was loading.
  while (_countDownStateIndex < steps.size() &&
         steps[_countDownStateIndex].endframe() < frameIndex) {
    // With steps 1-30, 31-60 and 61-90, a first check at frame 70 moves the index to 2, so only
    // the third step is announced.
    ++_countDownStateIndex;
  }
  if (_countDownStateIndex == steps.size()) {
    // The empty list makes later checks return early, so Start_Run is dispatched once per
    // countdown.
    steps.clear();
    _countDownState.reset();
    core::Reg::EventDispatcher().DispatchEvent(AppEventType::Start_Run);
  } else if (steps[_countDownStateIndex].startframe() <= frameIndex) {
    // In a gap before the next step, neither branch runs and the next frame checks again.
    _countDownState = steps[_countDownStateIndex++];
    core::Reg::EventDispatcher().DispatchEvent(AppEventType::Start_Run_Count_Down,
                                               static_cast<int>(_countDownState->viewdata()));
  }
}

}  // namespace racer::race
