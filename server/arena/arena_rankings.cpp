#include "proto/pvp.pb.h"
#include "server/arena/arena.h"
#include "server/items.h"
#include "server/rank_page.h"
#include "server/route.h"

// Rankings by arena score: one of all players, and one of the players in the same stage.
namespace racer::server {
namespace {

using server_api_params::PvpRankReq;

void PushStage(Player& player, const PvpRankReq& request) {
  const std::int64_t score = GetBalance(player, ResType::ArenaScore);
  const Ranking& ranking = GetItemRanking(player.GetWorld(), ResType::ArenaScore);
  const RankSpan span = FindStageSpan(ranking, GetArenaTable().Stage, score);
  player.Push(Events::ArenaStageRankSync, MakeRankPage(player, ranking, request, span));
}

const Route stage(Events::ArenaStageRank, &PushStage);
const Route world(
    Events::ArenaRank, +[](Player& player, const PvpRankReq& request) {
      const Ranking& ranking = GetItemRanking(player.GetWorld(), ResType::ArenaScore);
      player.Push(Events::ArenaRankSync, MakeRankPage(player, ranking, request));
    });

}  // namespace
}  // namespace racer::server
