#pragma once

#include <string>

#include "proto/battle_response.pb.h"

// Events that notify the rest of the game about the race.
namespace racer::core {

struct EventMatchSuccess {};
struct EventMatchCancel {};
// The race stops. Published up to three times per race: when its result is shown, when the home
// loads, and when the GamePipeline is disposed.
struct EventStopGame {};
struct EventReceiveFinishResult {};

// Published once for each athlete.
struct EventAthleteReachFinish {
  response::SingleFinishState FinishState;
};
struct EventAthleteAllReachFinish {};

// The player's balances within the race have changed.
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
