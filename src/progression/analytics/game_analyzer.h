#pragma once

#include "engine/base/singleton.h"
#include "proto/battle_response.pb.h"
#include "proto/message.pb.h"

namespace racer::progression {

// Measures the connection of a race and counts what the player did in it. It stands in the race
// scene; the static calls do nothing without one.
class GameAnalyzer : public engine::MonoSingleton<GameAnalyzer> {
 public:
  static void RecordSend(const proto::Msg& msg);
  static void RecordReceive(const proto::Msg& msg);
  static void RecordWhistleUsed();
  static void RecordItemUsed(const response::ItemState& itemState);
  static void SendRunReport();
};

}  // namespace racer::progression
