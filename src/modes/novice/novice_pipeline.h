/*
 * Declares the match request and the pipeline of the novice mode, which plug into the shared race
 * flow by overriding its steps.
 */
#pragma once

#include "modes/shared/match_req.h"
#include "race/flow/game_flow_manager.h"

namespace racer::core {
// A forward declaration is enough, because the handler below takes the event by reference and does
// not read it.
struct EventAthleteReachFinish;
}  // namespace racer::core
namespace racer::modes {

class NoviceMatchReq : public MatchReq {
 public:
  NoviceMatchReq();
  void StartMatch() override;
};

// A new player's first race.
class NovicePipeline : public race::GamePipeline {
 public:
  static std::shared_ptr<race::FinishResult> ReadResult(const pb::CommonPveFinishResp& message);

  void Init(std::shared_ptr<race::GameData> gameData) override;
  void Dispose() override;
  std::unique_ptr<race::IMatchReq> CreateMatchReq() override;
  void ShowFinishView() override;
  void HideFinishView() override;
  void DoResultViewShow() override;

 private:
  void OnAthleteReachFinish(const core::EventAthleteReachFinish&) { ShowFinishView(); }
};

}  // namespace racer::modes
