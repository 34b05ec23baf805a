#pragma once

#include "modes/shared/game_ticket.h"
#include "progression/activity/activity_manager.h"
#include "progression/activity/activity_rewards.h"

namespace racer::race {
class GamePipeline;
}

namespace racer::modes {

struct ActivityGameData;

// The player's progress in an activity that has races.
struct ActivityRaceData : progression::IActivityExData {
  std::int32_t ClaimCount = 0;  // medals won
  std::vector<progression::RewardRule> RewardRule;
  modes::GameTicket GameTicket;

  std::int32_t GetClaimCount() const override { return ClaimCount; }
  virtual std::int32_t GetScore() const = 0;  // as used in rankings; 0: none yet

  // Reads what TimingRaceNewData and RelayRaceNewData have in common.
  template <class Message>
  void Read(const Message& message) {
    ClaimCount = message.claimcnt();
    RewardRule = progression::RewardRuleUtil::ToRewardRule(message.rewardrule());
    GameTicket = GameTicketUtil::ToGameTicket(message.matchinfo());
  }
};

struct ActivityRaceDataUtil {
  // Converts the message of a time trial or a relay. `data` has the fields that only this mode has.
  template <class Message>
  static progression::ActivityTotalData ToActivityTotalData(
      const Message& message, std::shared_ptr<const ActivityRaceData> data) {
    return ToActivityTotalData(message.basicinfo(), message.showlist(), std::move(data));
  }

 private:
  static progression::ActivityTotalData ToActivityTotalData(
      const pb::ActivityBasic& basic,
      const google::protobuf::RepeatedPtrField<pb::ShowData>& entries,
      std::shared_ptr<const ActivityRaceData> data);
};

// Base of the managers of time trials and relays. Holds their activities and starts their races.
class ActivityRaceManager : public progression::IActivitySubManager {
 public:
  // How many medals of each activity the player has already seen.
  engine::OrderedMap<std::int32_t, std::int32_t> LastClaimEd;

  // Whether the player came from the events tab. Closing the activity then returns there.
  bool HasComeFromEvents = false;

  // Stores how many medals the player has seen. Persists across restarts.
  void RecordMedals(std::int32_t activityId, std::int32_t seen);
  // Returns null if there is no such activity.
  std::shared_ptr<const ActivityRaceData> GetRaceData(std::int32_t activityId) const;
  // Starts matchmaking with the athlete in AthleteSelected.
  void StartGameReq(std::int32_t activityId, const ActivityRaceData& raceData,
                    std::vector<core::RewardData> selectItems) const;

  void OnRaceRankResp(const pb::ActivityRankResp& resp);

 protected:
  void RegisterActivities();
  void SyncActivity(progression::ActivityTotalData activity);
  virtual std::shared_ptr<race::GamePipeline> CreatePipeline() const = 0;
  virtual std::shared_ptr<ActivityGameData> CreateGameData() const;
  // Copies the activity's current offer into its next race.
  virtual void Offer(const ActivityRaceData& raceData, ActivityGameData& game) const;
};

}  // namespace racer::modes
