#include "proto/pvp.pb.h"
#include "server/battle/battle_rules.h"
#include "server/items.h"
#include "server/rank_page.h"
#include "server/route.h"

// Rankings by trophies: one of all players, and one of the players in the same stage.
namespace racer::server {
namespace {

using server_api_params::PvpRankReq;

const Route all(
    Events::PvPRank, +[](Player& player, const PvpRankReq& request) {
      const Ranking& ranking = GetItemRanking(player.GetWorld(), ResType::Trophy);
      player.Push(Events::PvPRankSync, MakeRankPage(player, ranking, request));
    });
const Route stage(
    Events::StageRank, +[](Player& player, const PvpRankReq& request) {
      const Ranking& ranking = GetItemRanking(player.GetWorld(), ResType::Trophy);
      const RankSpan span = FindStageSpan(ranking, RaceTables::Get().pvp.StageCfg,
                                          GetBalance(player, ResType::Trophy));
      player.Push(Events::StageRankSync, MakeRankPage(player, ranking, request, span));
    });

}  // namespace
}  // namespace racer::server
