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
  std::int32_t Start = 0, End = 0;  // ranks from Start to End - 1; End is -1 if there is no end
  std::vector<core::RewardData> RewardList;
};

struct PvpLeagueData {
  std::int32_t Id = 0;  // of the current period
  bool IsJoin = false;
  std::int32_t SettlementId = 0;  // ended period with an unclaimed reward; below 1: none
  std::int32_t Rank = 0;          // below 1: none
  std::int32_t Score = 0;
  progression::ActivityTime ActivityTime;
  std::vector<PvpLeagueReward> LeagueRewards;
};

struct EventLeagueUpdate {};
// Published when a page of the ranking has arrived.
struct EventLeagueRank {
  pb::PvpRankResp Resp;
};

// The star league, a periodic ranking by the stars won in trophy races.
class PvpLeague {
 public:
  // Keys of the countdowns in the views.
  static constexpr const char *EntryCountDown = "pvp_league_countdown_entry",
                              *MainCountDown = "pvp_league_countdown_main";

  PvpLeagueData Data;

  // Whether an ended period has an unclaimed reward.
  bool ExistReward() const { return Data.SettlementId >= 1 && Data.SettlementId != Data.Id; }
  // The rewards of the first range that contains the rank.
  std::vector<core::RewardData> GetRankReward(std::int32_t rank) const;
  void RewardClaimReq();
  // Records that the player saw the current period.
  void RecordDisplay() const;
  bool WasDisplayed() const;
  // Opens the league if there is an unclaimed reward, or a period that the player has not seen.
  void TriggerDisplay() const;
  // The seconds until the period ends; 0 or less if it has ended, or has no end.
  std::int32_t GetTimeLeft() const;

  void SyncLeague(const pb::PvpLeagueSync& message);
  void SyncLeagueRank(const pb::PvpRankResp& message);
  void RewardClaimResp(const pb::ItemChangeResp& message);

 private:
  net::Orders orders;
};

}  // namespace racer::modes
