#pragma once

#include <optional>

#include "net/config/player_records.h"
#include "proto/pvp.pb.h"
#include "server/ranking.h"

namespace racer::server {

class Player;

// Places of a ranking, both ends included.
struct RankSpan {
  std::size_t first = 1, last = 0;
};

// Those in the same stage as somebody with that score.
RankSpan FindStageSpan(const Ranking& ranking, const std::vector<net::StageCfg>& stages,
                       std::int64_t score);

// The page that the player asks for, with his own place. Of a part of a ranking places begin at 1.
server_api_params::PvpRankResp MakeRankPage(Player& player, const Ranking& ranking,
                                            const server_api_params::PvpRankReq& request,
                                            std::optional<RankSpan> part = {});

}  // namespace racer::server
