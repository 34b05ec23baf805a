#pragma once

#include "modes/activity_race/activity_race_manager.h"
#include "net/push/routes.h"

namespace racer::modes {

struct RelayRaceData : ActivityRaceData {
  std::int32_t BestScore = 0;
  std::int32_t RaceRound = 0;  // run in the relay that is under way; 0: none is
  std::int32_t MaxRaceRound = 0;
  engine::OrderedSet<std::int32_t> UsedAthlete;                        // rest until it is over
  google::protobuf::RepeatedPtrField<pb::RankUserInfo> RoundRankList;  // its standing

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

// The relays: some races, each with another athlete, whose points add up. Reached with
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
