#pragma once

#include "proto/battle_response.pb.h"

namespace racer::race {

// The frame engine hands each event of a frame first to the event handler, which lets it happen,
// then to the effect handler, which shows the reactions of those concerned.
struct ServerEventHandler {
  static void EventByServer(const response::EventTrigger& trigger);
};
struct ServerEffectHandler {
  static void EffectsByServer(const response::EventTrigger& trigger);
};

}  // namespace racer::race
