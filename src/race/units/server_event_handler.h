#pragma once

#include "proto/battle_response.pb.h"

namespace racer::race {

// Lets happen what a frame's event says: an object is hit, an athlete slides. The frame engine asks
// it first, then the ServerEffectHandler.
struct ServerEventHandler {
  static void EventByServer(const response::EventTrigger& trigger);
  // For one that nobody has seen: only what lasts beyond its moment happens.
  static void TakeUpEvent(const response::EventTrigger& trigger);
};

}  // namespace racer::race
