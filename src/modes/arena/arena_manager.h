#pragma once

#include "core/settings/pref_keys.h"
#include "modes/arena/arena_data.h"
#include "net/push/awaited_answer.h"
#include "net/push/routes.h"
#include "net/push/silent_changes.h"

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

// The arena: the player's athletes race against the line-ups that other players have left there,
// and his own defend him. Each race costs a ticket; its points lead through stages until the season
// ends. Reached with Context::Services<ArenaManager>().
class ArenaManager : public core::ManagerOf<ArenaManager, ArenaMsgHandler> {
 public:
  modes::ArenaData ArenaData;
  modes::ArenaMatchData ArenaMatchData;
  modes::ArenaBattleReportData ArenaBattleReportData;
  net::AwaitedAnswer Refreshing;  // of the opponents

  void Init() override;

  // Races against the opponent; selectItems are taken into the race.
  void GameStartReq(const std::string& opponentId, std::vector<std::int32_t> battleAthlete,
                    std::vector<core::RewardData> selectItems);
  // It counts as saved at once, until the server refuses it.
  void ArenaSaveLayoutReq(ArenaLayoutType layoutType, const std::vector<std::int32_t>& athIdList);
  void ArenaRefreshMatchReq();
  bool ArenaRewardClaimReq();
  void PullBattleLogReq();
  void ModuleEnter();

  // Counts the tickets that have come back meanwhile, before the server tells them.
  void ArenaTicketUpdate();
  // The player has seen all reports.
  void DisableRedDot();
  // Shows what he has not seen yet: the end of a season, or a stage that his last race has reached.
  void ShowNews();
  // His score has moved before his eyes. A higher stage is celebrated.
  void ShowScore(std::int32_t before, std::int32_t after);

 private:
  friend ArenaMsgHandler;
  static constexpr core::PlayerKey RedDotShow{"Arena_RedDotShow"};
  // Of the race that has not been shown yet.
  static constexpr core::PlayerKey ScoreBefore{"Arena_ScoreBefore"};

  using Line = std::vector<std::int32_t>;  // athletes, by their places

  void ArenaSync(const pb::ArenaSync& message);
  void ArenaSeasonSettlement(const pb::ArenaPeriodFinish& message);
  void ArenaDefenseResult(const pb::ArenaDefFinishChange& message);
  void ArenaTicketChange(const pb::ArenaTicketChange& message);
  void ArenaMatchListSync(const pb::ArenaMatchListSync& message);
  void GameRestore(const pb::MatchResultResp& message);
  void ArenaBattleReportSync(const pb::BattleLogSync& message);
  void ArenaBattleReportOneSync(const pb::BattleLogInfo& message);

  // Keeps the number among the player's balances. `sync`: nobody is told.
  static void ItemCountSync(core::ResType resType, std::int32_t count, bool sync);
  void LoadRedDotStatus();
  static void SendLayout(const Line& line, std::int32_t type);
  void SetOnDuty();
  void TakeBack(const net::SilentChanges<Line>::Changes& refused);
  void OnStateTold(const core::EventStateTold&) { layouts.TellAgain(&ArenaManager::SendLayout); }
  void UpdateRedDot(const pb::BattleLogInfo& log) const;
  static void SetRedDotCount(std::int32_t count);

  net::SilentChanges<Line> layouts;                 // by ArenaLayoutType
  std::int32_t redDotTime = 0;                      // of the newest report that the player has seen
  std::optional<ArenaSettlementResult> settlement;  // that he has not seen yet
};

}  // namespace racer::modes
