#pragma once

#include "net/ws/pb.h"

namespace racer::modes {

struct RankInfoUtils {
  // The player's own row as far as the game knows it by itself, with his clan; score and rank come
  // from the server.
  static pb::RankUserInfo GetSelfRankInfo();
};

}  // namespace racer::modes
