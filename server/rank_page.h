#pragma once

#include <optional>

#include "net/config/player_records.h"
#include "proto/pvp.pb.h"
#include "server/ranking.h"

namespace racer::server {

class Player;

// A range of ranks, both ends included.
struct RankSpan {
  std::size_t first = 1, last = 0;
};

// Returns the ranks of all players in the stage that the score belongs to.
RankSpan FindStageSpan(const Ranking& ranking, const std::vector<net::StageCfg>& stages,
                       std::int64_t score);

// Returns the requested page and the player's own rank. If `part` is set, only the players with
// these ranks are listed, and the first of them has rank 1.
server_api_params::PvpRankResp MakeRankPage(Player& player, const Ranking& ranking,
                                            const server_api_params::PvpRankReq& request,
                                            std::optional<RankSpan> part = {});

}  // namespace racer::server
