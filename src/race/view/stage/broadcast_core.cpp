// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/stage/broadcast_core.h"

namespace racer::race {

// NewBroadcast, StopBroadcastAudio and ShowBroadcastItem return without effect, and
// GetBroadcastValue gives an empty text for every id and ignores the placeholders, so callers must
// cope with an empty line.
void BroadcastCore::NewBroadcast(const response::BroadcastState& broadcastState) {}
void BroadcastCore::StopBroadcastAudio() {}
void BroadcastCore::ShowBroadcastItem(int announcerId, const std::string& text) {}
std::string BroadcastCore::GetBroadcastValue(int broadcastId,
                                             const std::vector<std::string>& placeholder) {
  return {};
}

}  // namespace racer::race
