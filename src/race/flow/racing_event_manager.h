#pragma once

#include <optional>
#include <vector>

#include "engine/base/singleton.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

// The race's timeline: what the server announced for a frame happens when that frame is applied:
// the count-down, the change from presentation to running camera, the announcer's lines.
class RacingEventManager : public engine::Singleton<RacingEventManager> {
 public:
  // For a new room.
  void Initialized();
  // With the engine's FrameId, for each frame that is applied.
  void CheckChangeEventState(int frameIndex);

  // Frames are guessed once the race is beyond it. Each race's count-down sets it anew.
  int CountDownStartFrame = 131;

 private:
  void CheckGameState(int frameIndex);
  void TakeCountDowns(const response::FieldEvent& event);
  void CheckChangeCameraState(int frameIndex);
  void CheckChangeBroadcastState(int frameIndex);
  void CheckChangeCountDownState(int frameIndex);

  std::vector<response::CountDown> CountDownStateData;
  std::size_t _countDownStateIndex = 0;                // of the next one to raise
  std::optional<response::CountDown> _countDownState;  // raised last
};

}  // namespace racer::race
