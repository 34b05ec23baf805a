#pragma once

#include "modes/activity_race/activity_pipeline.h"

namespace racer::modes {

using TimingRaceGameData = ActivityGameData;

class TimingRacePipeline : public ActivityPipeline {
 public:
  void Init(std::shared_ptr<race::GameData> gameData) override;
  std::unique_ptr<race::IMatchReq> CreateMatchReq() override;
  void ShowFinishView() override;
  void HideFinishView() override;
  std::optional<int> GetClaimedMedals() const override;

 protected:
  void ShowMain(ActivityRaceCtx context) override;
  void ShowComplete(ActivityCompleteCtx context) override;
};

}  // namespace racer::modes
