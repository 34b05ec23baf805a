#include "modes/pvp/pvp_league.h"

#include "core/events/event_bus.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/reward_data_ext.h"

namespace racer::modes {

using economy::RewardDataExt;

void PvpLeague::SyncLeague(const pb::PvpLeagueSync& message) {
  Data = {.Id = message.nowpid(),
          .IsJoin = message.isjoin() == 1,
          .SettlementId = message.settlementpid(),
          .Rank = message.selfrank(),
          .Score = message.nowscore(),
          .ActivityTime = message.activitytime()};
  for (const pb::PvpLeagueRankRewards& row : message.rankrwds()) {
    Data.LeagueRewards.push_back(
        {row.interval().start(), row.interval().end(), RewardDataExt::ToRewardData(row.rwds())});
  }
  core::Bus().Publish(EventLeagueUpdate{});
}

void PvpLeague::SyncLeagueRank(const pb::PvpRankResp& message) {
  Data.Rank = message.selfrank();
  core::Bus().Publish(EventLeagueRank{message});
}

void PvpLeague::RewardClaimResp(const pb::ItemChangeResp& message) {
  economy::ResAnimHandler::ShowAnim(RewardDataExt::ToRewardData(message.changes()),
                                    pb::ResourceAnimationNone);
}

}  // namespace racer::modes
