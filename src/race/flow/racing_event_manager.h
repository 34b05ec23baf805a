#pragma once

#include <optional>
#include <vector>

#include "engine/base/singleton.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

// The timeline of a race. When a frame is applied, starts what the server has scheduled for that
// frame: steps of the countdown, the running camera, the announcer's lines.
class RacingEventManager : public engine::Singleton<RacingEventManager> {
 public:
  // Resets the countdown.
  void Initialized();
  // Called with the FrameId of each applied frame.
  void CheckChangeEventState(int frameIndex);

  // The game extrapolates missing frames only after this frame. Each race's countdown sets it.
  int CountDownStartFrame = 131;

 private:
  void CheckGameState(int frameIndex);
  void TakeCountDowns(const response::FieldEvent& event);
  void CheckChangeCameraState(int frameIndex);
  void CheckChangeBroadcastState(int frameIndex);
  void CheckChangeCountDownState(int frameIndex);

  std::vector<response::CountDown> CountDownStateData;
  std::size_t _countDownStateIndex = 0;                // index of the next step to announce
  std::optional<response::CountDown> _countDownState;  // the step announced last
};

}  // namespace racer::race
