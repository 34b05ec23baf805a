/*
 * Declares what goes into an arena race, what comes out of it, and the pipeline that connects both
 * to the general race flow.
 */
#pragma once

#include "modes/shared/match_req.h"
#include "race/flow/game_flow_manager.h"

namespace racer::core {
struct EventAthleteReachFinish;
}  // namespace racer::core
namespace racer::modes {

struct ArenaGameData : race::GameData {
  std::string OpponentId;
  std::vector<std::int32_t> BattleAthlete;  // by position in the lineup
};

// Filled by ArenaPipeline::ReadResult. BattleAthlete comes from the server's answer here, not from
// the request.
struct ArenaFinishResult : race::FinishResult {
  std::int32_t ScoreChange = 0, BeforeScore = 0, AfterScore = 0;
  bool IsWin = false;
  std::vector<std::int32_t> BattleAthlete;
  std::int32_t StreakWinCnt = 0;

  BOOST_DESCRIBE_CLASS(ArenaFinishResult, (FinishResult), (), (), ())
};

// Requests the race against the chosen opponent.
class ArenaMatchReq : public MatchReq {
 public:
  ArenaMatchReq();
  void StartMatch() override;
  // An attack costs a ticket, so the start request is marked as one that must not be repeated.
  bool CanRepeatStart() const override { return false; }
};

// A race between two lineups. Afterwards, the arena's main screen opens.
class ArenaPipeline : public race::GamePipeline {
 public:
  static std::shared_ptr<race::FinishResult> ReadResult(const pb::ArenaFinishResp& message);

  void Init(std::shared_ptr<race::GameData> gameData) override;
  void Dispose() override;
  std::unique_ptr<race::IMatchReq> CreateMatchReq() override;
  void ShowModeScreen() override;
  void ShowFinishView() override;
  void HideFinishView() override;
  void DoResultViewShow() override;

 private:
  // Does not look at the event's content: whichever athlete it concerns, the finish view opens.
  void OnAthleteReachFinish(const core::EventAthleteReachFinish&) { ShowFinishView(); }
};

using ArenaRestorePipeline = race::RestorePipeline<ArenaPipeline, ArenaGameData>;

}  // namespace racer::modes
