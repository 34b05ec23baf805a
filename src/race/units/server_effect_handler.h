#pragma once

#include "proto/battle_response.pb.h"

namespace racer::race {

// Shows how those take it whom a frame's event concerns: by effects, movements, sounds and faces.
struct ServerEffectHandler {
  static void EffectsByServer(const response::EventTrigger& trigger);
  static void EffectsByServer(
      int unitId, const google::protobuf::RepeatedPtrField<response::ActiveView>& effectViews);
};

}  // namespace racer::race
