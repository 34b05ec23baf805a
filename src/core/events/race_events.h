#pragma once

#include <string>

#include "proto/battle_response.pb.h"

// What the race tells the rest of the game over the event bus.
namespace racer::core {

struct EventMatchSuccess {};
struct EventMatchCancel {};
// The race stops: its result is shown, home loads, or the flow ends. Comes up to three times.
struct EventStopGame {};
struct EventReceiveFinishResult {};

// Once for each athlete.
struct EventAthleteReachFinish {
  response::SingleFinishState FinishState;
};
struct EventAthleteAllReachFinish {};

// A player's balances inside the race.
struct EventBasicResChange {
  std::string UserId;
};

enum class OperateSpeedUpType { PointDown = 0, PointUp = 1, GuideReady = 2, GuideTrigger = 3 };
struct EventOperateSpeedUp {
  OperateSpeedUpType SpeedUpType = OperateSpeedUpType::PointDown;
};

// Camera, HUD and inputs now follow this athlete.
struct EventChangeFollow {
  int UintId = 0;
};

struct EventPingWarning {};
struct EventForceDisableQuit {};

}  // namespace racer::core
