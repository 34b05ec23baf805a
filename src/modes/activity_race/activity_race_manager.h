#pragma once

#include "modes/shared/game_ticket.h"
#include "progression/activity/activity_manager.h"
#include "progression/activity/activity_rewards.h"

namespace racer::race {
class GamePipeline;
}

namespace racer::modes {

struct ActivityGameData;

// How the player stands in an activity that is raced.
struct ActivityRaceData : progression::IActivityExData {
  std::int32_t ClaimCount = 0;  // medals won
  std::vector<progression::RewardRule> RewardRule;
  modes::GameTicket GameTicket;

  std::int32_t GetClaimCount() const override { return ClaimCount; }
  virtual std::int32_t GetScore() const = 0;  // as rankings have it; 0: none yet

  // What TimingRaceNewData and RelayRaceNewData have in common.
  template <class Message>
  void Read(const Message& message) {
    ClaimCount = message.claimcnt();
    RewardRule = progression::RewardRuleUtil::ToRewardRule(message.rewardrule());
    GameTicket = GameTicketUtil::ToGameTicket(message.matchinfo());
  }
};

struct ActivityRaceDataUtil {
  // Of TimingRaceNewData or RelayRaceNewData, with what is the mode's own in `data`.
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

// What time trials and relays have in common: the activities of the kind as the server has told
// them, and their races.
class ActivityRaceManager : public progression::IActivitySubManager {
 public:
  // The medals that the player had when he looked last, by activity.
  engine::OrderedMap<std::int32_t, std::int32_t> LastClaimEd;

  // The player came from the tab of events, and is led back there.
  bool HasComeFromEvents = false;

  // Kept for the next start, too.
  void RecordMedals(std::int32_t activityId, std::int32_t seen);
  // Null when there is no such activity.
  std::shared_ptr<const ActivityRaceData> GetRaceData(std::int32_t activityId) const;
  // The athlete is that of AthleteSelected.
  void StartGameReq(std::int32_t activityId, const ActivityRaceData& raceData,
                    std::vector<core::RewardData> selectItems) const;

  void OnRaceRankResp(const pb::ActivityRankResp& resp);

 protected:
  void RegisterActivities();
  void SyncActivity(progression::ActivityTotalData activity);
  virtual std::shared_ptr<race::GamePipeline> CreatePipeline() const = 0;
  virtual std::shared_ptr<ActivityGameData> CreateGameData() const;
  // What the activity offers now goes into its next race.
  virtual void Offer(const ActivityRaceData& raceData, ActivityGameData& game) const;
};

}  // namespace racer::modes
