#pragma once

#include <cstdint>
#include <vector>

#include "core/items/reward_data.h"
#include "net/push/orders.h"
#include "net/ws/pb.h"
#include "progression/activity/activity_data.h"
#include "proto/pvp.pb.h"

namespace racer::modes {

struct PvpLeagueReward {
  std::int32_t Start = 0, End = 0;  // ranks; End is the first beyond, -1 leaves it open
  std::vector<core::RewardData> RewardList;
};

struct PvpLeagueData {
  std::int32_t Id = 0;  // of the present period
  bool IsJoin = false;
  std::int32_t SettlementId = 0;  // of an ended period whose reward waits; below 1: none
  std::int32_t Rank = 0;          // below 1: none
  std::int32_t Score = 0;
  progression::ActivityTime ActivityTime;
  std::vector<PvpLeagueReward> LeagueRewards;
};

struct EventLeagueUpdate {};
// A page of the ranking has come.
struct EventLeagueRank {
  pb::PvpRankResp Resp;
};

// The star league: stars won in trophy races count for a ranking that runs in periods.
class PvpLeague {
 public:
  // Of the times left that views count down.
  static constexpr const char *EntryCountDown = "pvp_league_countdown_entry",
                              *MainCountDown = "pvp_league_countdown_main";

  PvpLeagueData Data;

  // The prize of an ended period waits.
  bool ExistReward() const { return Data.SettlementId >= 1 && Data.SettlementId != Data.Id; }
  // The rewards of the first range that holds the rank.
  std::vector<core::RewardData> GetRankReward(std::int32_t rank) const;
  void RewardClaimReq();
  // The player has seen this period.
  void RecordDisplay() const;
  bool WasDisplayed() const;
  // Shows him what he has not seen: a prize, or a new period.
  void TriggerDisplay() const;
  // Seconds in which stars still count; 0 or less when it is over or has no end.
  std::int32_t GetTimeLeft() const;

  void SyncLeague(const pb::PvpLeagueSync& message);
  void SyncLeagueRank(const pb::PvpRankResp& message);
  void RewardClaimResp(const pb::ItemChangeResp& message);

 private:
  net::Orders orders;
};

}  // namespace racer::modes
