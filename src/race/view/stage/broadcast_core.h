#pragma once

#include <string>
#include <vector>

#include "engine/base/singleton.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

// The announcer of the race.
class BroadcastCore : public engine::MonoSingleton<BroadcastCore> {
 public:
  // A line that is due.
  void NewBroadcast(const response::BroadcastState& broadcastState);
  void StopBroadcastAudio();
  void ShowBroadcastItem(int announcerId, const std::string& text);
  static std::string GetBroadcastValue(int broadcastId,
                                       const std::vector<std::string>& placeholder);
};

}  // namespace racer::race
