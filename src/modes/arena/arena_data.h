#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "economy/resources/reward_status.h"
#include "net/db/local_user.h"
#include "progression/activity/activity_data.h"
#include "proto/pvp.pb.h"
#include "roster/athletes/athlete_info.h"

// What the server has told about the arena. Times are seconds of the server's clock.
namespace racer::modes {

struct ArenaTicketData {
  std::int32_t LeftCount = 0;
  std::int32_t TotalCount = 0;  // up to which tickets come back with time
  std::int64_t RecoverTime = 0;
  std::int32_t PurchaseGoodsId = 0;  // what the shop sells them as
  std::int64_t CalRecoverTime = 0;   // the next one is counted from here
  std::int64_t PerRecoverTime = 0;   // that one ticket takes
};

enum class ArenaLayoutType { None = 0, Attack = 1, Defense = 2 };

struct ArenaLayoutData {
  std::int32_t DefenseMapID = 0;  // where others race against the player's defence
  engine::OrderedMap<ArenaLayoutType, std::int32_t> LayoutPower;
  // Athletes by place; -1 for an empty one.
  engine::OrderedMap<ArenaLayoutType, std::vector<std::int32_t>> LayoutData;
};

// The running season and what the player has in it.
struct ArenaData {
  std::int32_t Id = 0;
  progression::ActivityTime ActivityTime;
  std::int32_t Score = 0;
  std::int32_t StreakWinCnt = 0;
  economy::RewardStatus RewardStatus = economy::RewardStatus::Locked;  // of the season before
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

// A race in the arena, seen from the player's side.
struct ArenaReportPlayerData {
  net::LocalUser UserInfo;  // the other one
  std::int32_t Score = 0;   // his
  bool IsAttack = false;    // the player began it
  std::int32_t Power = 0;   // of the other line-up
  std::int64_t Time = 0;
  bool IsVictory = false;
  std::int32_t ScoreChange = 0;
};

struct ArenaBattleReportData {
  std::vector<ArenaReportPlayerData> PlayerDataList;  // the newest first
  std::int32_t Limit = 0;                             // 0: none
};

struct ArenaSettlementResult {
  std::int32_t OldScore = 0, NewScore = 0;
  std::vector<core::RewardData> RewardList;
};

struct EventArenaUpdate {};
struct EventArenaTicket {};
struct EventArenaMatchList {};
struct EventArenaBattleReport {};
// A season has ended for the player.
struct EventArenaSettlement {
  ArenaSettlementResult Result;
};
// Pages of rankings: of all players, also those of the rhythm run, and of the arena's season.
struct EventArenaRank {
  pb::PvpRankResp Resp;
};
struct EventArenaStageRank {
  pb::PvpRankResp Resp;
};

}  // namespace racer::modes
