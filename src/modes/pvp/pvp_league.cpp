/*
 * Keeps the client's copy of the star league and tells the views when it changes. Server messages
 * update Data first and are then announced on the event bus, so listeners can read the new state
 * at once. A claim goes out through RewardClaimReq and is settled by RewardClaimResp or by a sync
 * that changes SettlementId.
 */
#include "modes/pvp/pvp_league.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/res_anim_handler.h"
#include "modes/pvp/pvp_screens.h"
#include "net/config/range.h"
#include "net/push/ws_client_events.h"
#include "ui/items/reward_data_ext.h"

namespace racer::modes {

using progression::ActivityDataUtil;
using ui::RewardDataExt;

namespace {

constexpr core::PlayerKey LeagueDisplayKey{"pvp_league_display"};

}  // namespace

std::vector<core::RewardData> PvpLeague::GetRankReward(std::int32_t rank) const {
  const auto& rows = Data.LeagueRewards;
  const auto row =
      std::ranges::find_if(rows, [&](const auto& one) { return net::InRange(one, rank); });
  // A rank outside the listed ranges has no reward, which gives an empty list.
  return row == rows.end() ? std::vector<core::RewardData>() : row->RewardList;
}

void PvpLeague::RewardClaimReq() {
  orders.Give(net::WsClientEvents::PvpLeagueClaim,
              [this, id = Data.SettlementId] { return Data.SettlementId != id; });
}

void PvpLeague::RecordDisplay() const { core::CPlayerPrefs::SetInt(LeagueDisplayKey, Data.Id); }

bool PvpLeague::WasDisplayed() const {
  // Tests for equality, so a period other than the one recorded last counts as unseen.
  return core::CPlayerPrefs::GetInt(LeagueDisplayKey) == Data.Id;
}

void PvpLeague::TriggerDisplay() const {
  const bool isNew = ActivityDataUtil::InRegisterActive(Data.ActivityTime) && !WasDisplayed();
  if (ExistReward() || isNew) core::OpenOnce<PvpLeagueRankDialog>();
}

std::int32_t PvpLeague::GetTimeLeft() const {
  constexpr std::int64_t Longest = std::numeric_limits<std::int32_t>::max();
  // Subtracts in 64 bits and clamps, so a distant end cannot overflow the result. An end of -1,
  // which means no end, gives a negative number.
  return static_cast<std::int32_t>(std::clamp(
      Data.ActivityTime.RegisterEnd - core::TimeKit::GetServerTime(), -Longest, Longest));
}

void PvpLeague::SyncLeague(const pb::PvpLeagueSync& message) {
  // Replaces the whole state, which also empties LeagueRewards, so the rows added below do not
  // pile up over several syncs.
  Data = {.Id = message.nowpid(),
          .IsJoin = message.isjoin() == 1,
          .SettlementId = message.settlementpid(),
          .Rank = message.selfrank(),
          .Score = message.nowscore(),
          .ActivityTime = ActivityDataUtil::ToActivityTime(message.activitytime())};
  for (const pb::PvpLeagueRankRewards& row : message.rankrwds()) {
    Data.LeagueRewards.push_back(
        {row.interval().start(), row.interval().end(), RewardDataExt::ToRewardData(row.rwds())});
  }
  core::Bus().Publish(EventLeagueUpdate{});
}

void PvpLeague::SyncLeagueRank(const pb::PvpRankResp& message) {
  // Stored before publishing, because the lobby entry reads its rank from Data and not from the
  // event.
  Data.Rank = message.selfrank();
  core::Bus().Publish(EventLeagueRank{message});
}

// Marks the reward as claimed, because the server need not resend the league's state.
void PvpLeague::RewardClaimResp(const pb::ItemChangeResp& message) {
  // Makes ExistReward false and fulfils the condition given in RewardClaimReq. With settlement 7
  // and period 8 there was a reward; with 0 there is none.
  Data.SettlementId = 0;
  core::Bus().Publish(EventLeagueUpdate{});
  economy::ResAnimHandler::ShowAnim(RewardDataExt::ToRewardData(message.changes()),
                                    pb::ResourceAnimationNone);
}

}  // namespace racer::modes
