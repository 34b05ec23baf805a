#pragma once

#include <optional>

#include "modes/activity_race/activity_race_manager.h"
#include "net/push/routes.h"

namespace racer::modes {

struct TimingRaceData : ActivityRaceData {
  std::int32_t Score = 0;  // the best time in milliseconds; 0: none yet

  std::int32_t GetScore() const override { return Score; }
  std::string GetBestResult() const override;
};

struct TimingRaceDataUtil {
  static std::shared_ptr<TimingRaceData> ToTimingRaceData(const pb::TimingRaceNewData& message);
};

class TimingRaceManager;

class TimingRaceMsgHandler : public net::ManagerMsgHandler<TimingRaceManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Time trials: a single race against the clock. Available as
// Context::Services<TimingRaceManager>().
class TimingRaceManager : public core::ManagerOf<TimingRaceManager, TimingRaceMsgHandler>,
                          public ActivityRaceManager {
 public:
  void Init() override;
  // How many medals the player has in the current trial; nullopt if none is running.
  std::optional<int> GetClaimCount() const;

 protected:
  std::shared_ptr<race::GamePipeline> CreatePipeline() const override;

 private:
  friend TimingRaceMsgHandler;

  void OnRaceDataResp(const pb::TimingRaceNewSync& sync);
};

}  // namespace racer::modes
