#pragma once

#include "modes/activity_race/activity_race_manager.h"
#include "net/push/routes.h"

namespace racer::modes {

struct RelayRaceData : ActivityRaceData {
  std::int32_t BestScore = 0;
  std::int32_t RaceRound = 0;  // rounds completed; 0: no relay is running
  std::int32_t MaxRaceRound = 0;
  engine::OrderedSet<std::int32_t> UsedAthlete;  // athletes that have already run in this relay
  google::protobuf::RepeatedPtrField<pb::RankUserInfo> RoundRankList;  // current standings

  bool IsUnderWay() const { return RaceRound > 0; }
  std::int32_t GetScore() const override { return BestScore; }
  std::string GetBestResult() const override;
};

struct RelayRaceDataUtil {
  static std::shared_ptr<RelayRaceData> ToRelayRaceData(const pb::RelayRaceNewData& message);
};

class RelayRaceManager;

class RelayRaceMsgHandler : public net::ManagerMsgHandler<RelayRaceManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Relays: several races with different athletes, whose points add up. Available as
// Context::Services<RelayRaceManager>().
class RelayRaceManager : public core::ManagerOf<RelayRaceManager, RelayRaceMsgHandler>,
                         public ActivityRaceManager {
 public:
  void Init() override;

 protected:
  std::shared_ptr<race::GamePipeline> CreatePipeline() const override;
  std::shared_ptr<ActivityGameData> CreateGameData() const override;
  void Offer(const ActivityRaceData& raceData, ActivityGameData& game) const override;

 private:
  friend RelayRaceMsgHandler;

  void OnRaceDataResp(const pb::RelayRaceNewSync& sync);
};

}  // namespace racer::modes
