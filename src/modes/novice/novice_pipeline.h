#pragma once

#include "net/push/routes.h"
#include "race/flow/game_flow_manager.h"

namespace racer::core {
struct EventAthleteReachFinish;
}  // namespace racer::core
namespace racer::modes {

class NoviceMatchReq : public race::IMatchReq {
 public:
  NoviceMatchReq();
  void StartMatch() override;
  void CancelMatch() override {}  // the server knows no such request
  void Dispose() override { routes.Clear(); }

 private:
  void MatchResult(const pb::MatchResultResp& message);

  net::Routes routes;
};

// A new player's first race.
class NovicePipeline : public race::GamePipeline {
 public:
  void Init(std::shared_ptr<race::GameData> gameData) override;
  void Dispose() override;
  std::unique_ptr<race::IMatchReq> CreateMatchReq() override;
  void ShowFinishView() override;
  void HideFinishView() override;
  void DoResultViewShow() override;

 private:
  void BattleFinish(const pb::CommonPveFinishResp& message);
  void OnAthleteReachFinish(const core::EventAthleteReachFinish&) { ShowFinishView(); }

  net::Routes routes;
};

}  // namespace racer::modes
