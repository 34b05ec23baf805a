#pragma once

#include "modes/activity_race/activity_pipeline.h"

namespace racer::modes {

struct RelayRaceGameData : ActivityGameData {
  std::int32_t RaceRound = -1;  // run before it; not known of a race that was taken up
  bool FinalRound = false;      // the only one with a result of its own, as far as the relay knew
};

class RelayRacePipeline : public ActivityPipeline {
 public:
  std::unique_ptr<race::IMatchReq> CreateMatchReq() override;
  void ShowFinishView() override;
  void HideFinishView() override;
  void DoResultViewShow() override;

 protected:
  const ActivityRaceManager& GetManager() const override;
  void ShowMain(ActivityRaceCtx context) override;
  void ShowComplete(ActivityCompleteCtx context) override;

 private:
  bool IsRelayOver() const;

  bool isBoardRead = false;  // by the player: it says all about a round
};

}  // namespace racer::modes
