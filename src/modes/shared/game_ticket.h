#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/ws/pb.h"

namespace racer::modes {

// A race that the server offers to the player.
struct GameTicket {
  std::string MatchToken;  // sent with the match request
  std::int32_t MapId = 0, ScenesId = 0;
  std::string TitleKey, TitleParam;
  std::vector<std::string> Tips;  // text keys, for matchmaking
  std::int32_t RecommendPower = 0;
};

struct GameTicketUtil {
  static GameTicket ToGameTicket(const pb::ScenesMapMatch& message);
};

}  // namespace racer::modes
