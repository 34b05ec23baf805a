#include <algorithm>

#include "net/config/range.h"
#include "proto/pvp.pb.h"
#include "server/arena/arena.h"
#include "server/items.h"
#include "server/rank_page.h"
#include "server/route.h"

// All players of the arena, and those who have reached the same stage.
namespace racer::server {
namespace {

using server_api_params::PvpRankReq;

void TellStage(Player& player, const PvpRankReq& request) {
  const std::int64_t score = GetBalance(player, ArenaScore);
  const Ranking& ranking = GetItemRanking(player.GetWorld(), ArenaScore);
  RankSpan span{1, ranking.GetCount()};
  for (const net::ArenaStageCfg& stage : GetArenaTable().Stage) {
    if (!net::InRange(stage, score)) continue;
    span = {stage.End == -1 ? 1 : ranking.CountFrom(stage.End) + 1, ranking.CountFrom(stage.Start)};
  }
  player.Push("game.arena.stage.rank.sync", MakeRankPage(player, ranking, request, span));
}

const Route stage("arena.stage.rank", &TellStage);
const Route world(
    "arena.rank", +[](Player& player, const PvpRankReq& request) {
      const Ranking& ranking = GetItemRanking(player.GetWorld(), ArenaScore);
      player.Push("game.arena.rank.sync", MakeRankPage(player, ranking, request));
    });

}  // namespace
}  // namespace racer::server
