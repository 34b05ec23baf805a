/*
 * Declares the steps that a time trial supplies itself: match request, finish view, medal count,
 * manager, and the main and result dialogs. The rest is inherited from ActivityPipeline.
 */
#pragma once

#include "modes/activity_race/activity_pipeline.h"

namespace racer::modes {

using TimingRaceGameData = ActivityGameData;

class TimingRacePipeline : public ActivityPipeline {
 public:
  std::unique_ptr<race::IMatchReq> CreateMatchReq() override;
  void ShowFinishView() override;
  void HideFinishView() override;
  std::optional<int> GetClaimedMedals() const override;

 protected:
  const ActivityRaceManager& GetManager() const override;
  void ShowMain(ActivityRaceCtx context) override;
  void ShowComplete(ActivityCompleteCtx context) override;
};

}  // namespace racer::modes
