#pragma once

#include "proto/battle_response.pb.h"

namespace racer::race {

// Shows how units react to a frame's events: effects, animations, sounds and emojis.
struct ServerEffectHandler {
  static void EffectsByServer(const response::EventTrigger& trigger);
  static void EffectsByServer(
      int unitId, const google::protobuf::RepeatedPtrField<response::ActiveView>& effectViews);
};

}  // namespace racer::race
