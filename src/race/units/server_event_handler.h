#pragma once

#include "proto/battle_response.pb.h"

namespace racer::race {

// Applies a frame's events, such as an object being hit or an athlete starting to slide. Called
// before the ServerEffectHandler.
struct ServerEventHandler {
  static void EventByServer(const response::EventTrigger& trigger);
  // Applies an event from a missed frame, if its effect lasts.
  static void ApplyMissedEvent(const response::EventTrigger& trigger);
};

}  // namespace racer::race
