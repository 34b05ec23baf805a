#pragma once

#include "modes/activity_race/activity_pipeline.h"

namespace racer::modes {

struct RelayRaceGameData : ActivityGameData {
  std::int32_t RaceRound = -1;  // rounds completed before this one; -1 for a resumed race
  bool FinalRound = false;      // whether this is the last round; see IsRelayOver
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

  // Whether the player has seen the finish board. If so, the result dialog only opens after the
  // last round. Otherwise it opens after any round.
  bool isBoardRead = false;
};

}  // namespace racer::modes
