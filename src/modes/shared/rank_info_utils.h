#pragma once

#include "net/ws/pb.h"

namespace racer::modes {

struct RankInfoUtils {
  // The player's own row in a ranking, including the clan. Score and rank come from the server.
  static pb::RankUserInfo GetSelfRankInfo();
};

}  // namespace racer::modes
