#pragma once

#include "core/settings/pref_keys.h"
#include "modes/arena/arena_data.h"
#include "net/push/awaited_answer.h"
#include "net/push/optimistic_changes.h"
#include "net/push/routes.h"

namespace racer::modes {

class ArenaManager;

class ArenaMsgHandler : public net::ManagerMsgHandler<ArenaManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnArenaRankResp(const pb::PvpRankResp& page);
  void OnArenaStageRankResp(const pb::PvpRankResp& page);
};

// The arena, in which players attack the defending lineups of others. Each attack costs a ticket.
// The player's score determines their stage for the season. Available as
// Context::Services<ArenaManager>().
class ArenaManager : public core::ManagerOf<ArenaManager, ArenaMsgHandler> {
 public:
  modes::ArenaData ArenaData;
  modes::ArenaMatchData ArenaMatchData;
  modes::ArenaBattleReportData ArenaBattleReportData;
  net::AwaitedAnswer Refreshing;  // the request for new opponents

  void Init() override;

  // Starts a race against the opponent. The player brings `selectItems` to the race.
  void GameStartReq(const std::string& opponentId, std::vector<std::int32_t> battleAthlete,
                    std::vector<core::RewardData> selectItems);
  // Saves a lineup. Applies it at once, and rolls it back if the server refuses it.
  void ArenaSaveLayoutReq(ArenaLayoutType layoutType, const std::vector<std::int32_t>& athIdList);
  void ArenaRefreshMatchReq();
  bool ArenaRewardClaimReq();
  void PullBattleLogReq();
  void ModuleEnter();

  // Adds the tickets that have recovered in the meantime, without waiting for the server.
  void ArenaTicketUpdate();
  // Call when the player has seen all reports.
  void DisableRedDot();
  // Shows what is new to the player: the end of a season, or a stage reached by the last race.
  void ShowChanges();
  // Call when the player has seen the score change. Celebrates a higher stage.
  void ShowScore(std::int32_t before, std::int32_t after);

 private:
  friend ArenaMsgHandler;
  static constexpr core::PlayerKey RedDotShow{"Arena_RedDotShow"};
  // The player's score before the last race. Deleted once the player has seen the change.
  static constexpr core::PlayerKey ScoreBefore{"Arena_ScoreBefore"};

  using Line = std::vector<std::int32_t>;  // athlete ids by position

  void ArenaSync(const pb::ArenaSync& message);
  void ArenaSeasonSettlement(const pb::ArenaPeriodFinish& message);
  void ArenaDefenseResult(const pb::ArenaDefFinishChange& message);
  void ArenaTicketChange(const pb::ArenaTicketChange& message);
  void ArenaMatchListSync(const pb::ArenaMatchListSync& message);
  void GameRestore(const pb::MatchResultResp& message);
  void ArenaBattleReportSync(const pb::BattleLogSync& message);
  void ArenaBattleReportOneSync(const pb::BattleLogInfo& message);

  // Updates the count in the player's balances. `sync` is true if the server has sent the whole
  // state of the arena, and false if only the count has changed.
  static void ItemCountSync(core::ResType resType, std::int32_t count, bool sync);
  void LoadRedDotStatus();
  static void SendLayout(const Line& line, std::int32_t type);
  void SetOnDuty();
  void RollBack(const net::OptimisticChanges<Line>::Changes& refused);
  void OnStateReceived(const core::EventStateReceived&) {
    layouts.ResendMissing(&ArenaManager::SendLayout);
  }
  void UpdateRedDot(const pb::BattleLogInfo& log) const;
  static void SetRedDotCount(std::int32_t count);

  net::OptimisticChanges<Line> layouts;             // unacknowledged changes, by ArenaLayoutType
  std::int32_t redDotTime = 0;                      // of the newest report the player has seen
  std::optional<ArenaSettlementResult> settlement;  // the last season's result, until it is shown
};

}  // namespace racer::modes
