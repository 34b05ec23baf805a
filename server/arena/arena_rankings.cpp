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
  const RankSpan span = FindStageSpan(ranking, GetArenaTable().Stage, score);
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
