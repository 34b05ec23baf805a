#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "economy/resources/reward_status.h"
#include "net/db/local_user.h"
#include "progression/activity/activity_data.h"
#include "proto/pvp.pb.h"
#include "roster/athletes/athlete_info.h"

// The state of the arena as sent by the server. Times are in seconds of server time.
namespace racer::modes {

struct ArenaTicketData {
  std::int32_t LeftCount = 0;
  std::int32_t TotalCount = 0;  // tickets recover over time up to this count
  std::int64_t RecoverTime = 0;
  std::int32_t PurchaseGoodsId = 0;  // the shop item that sells tickets
  std::int64_t CalRecoverTime = 0;   // when the next ticket began to recover
  std::int64_t PerRecoverTime = 0;   // how long a ticket takes to recover
};

enum class ArenaLayoutType { None = 0, Attack = 1, Defense = 2 };

struct ArenaLayoutData {
  std::int32_t DefenseMapID = 0;  // the map on which others attack the player
  engine::OrderedMap<ArenaLayoutType, std::int32_t> LayoutPower;
  // Athlete ids by position; -1 if empty.
  engine::OrderedMap<ArenaLayoutType, std::vector<std::int32_t>> LayoutData;
};

// The current season, and the player's state in it.
struct ArenaData {
  std::int32_t Id = 0;
  progression::ActivityTime ActivityTime;
  std::int32_t Score = 0;
  std::int32_t StreakWinCnt = 0;
  economy::RewardStatus RewardStatus = economy::RewardStatus::Locked;  // for the previous season
  ArenaTicketData TicketData;
  ArenaLayoutData LayoutData;
};

struct ArenaMatchOpponent {
  net::LocalUser UserInfo;
  std::int32_t DefenseMapID = 0;
  std::vector<std::shared_ptr<roster::AthleteInfo>> AthleteLayout;
  std::int32_t Score = 0;
};

struct ArenaMatchData {
  std::int32_t RefreshLeftCount = 0, RefreshTotalCount = 0;
  std::vector<core::RewardData> RefreshCost;
  std::vector<ArenaMatchOpponent> OpponentList;
};

// An arena race from the player's point of view.
struct ArenaReportPlayerData {
  net::LocalUser UserInfo;  // the opponent
  std::int32_t Score = 0;   // of the opponent
  bool IsAttack = false;    // the player attacked
  std::int32_t Power = 0;   // of the opponent's lineup
  std::int64_t Time = 0;
  bool IsVictory = false;
  std::int32_t ScoreChange = 0;
};

struct ArenaBattleReportData {
  std::vector<ArenaReportPlayerData> PlayerDataList;  // the newest first
  std::int32_t Limit = 0;  // the maximum number of races in the list; 0: no limit
};

struct ArenaSettlementResult {
  std::int32_t OldScore = 0, NewScore = 0;
  std::vector<core::RewardData> RewardList;
};

struct EventArenaUpdate {};
struct EventArenaTicket {};
struct EventArenaMatchList {};
struct EventArenaBattleReport {};
// Published when a season has ended.
struct EventArenaSettlement {
  ArenaSettlementResult Result;
};
// Published when a page of the ranking of all players has arrived.
struct EventArenaRank {
  pb::PvpRankResp Resp;
};
// Published when a page of the ranking within the player's stage has arrived.
struct EventArenaStageRank {
  pb::PvpRankResp Resp;
};

}  // namespace racer::modes
