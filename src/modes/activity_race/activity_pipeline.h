#pragma once

#include "modes/activity_race/activity_race_screens.h"
#include "modes/shared/game_ticket.h"
#include "net/push/routes.h"
#include "progression/activity/activity_rewards.h"
#include "race/flow/game_flow_manager.h"

namespace racer::core {
struct EventAthleteReachFinish;
}  // namespace racer::core
namespace racer::modes {

class ActivityRaceManager;

struct ActivityGameData : race::GameData {
  std::int32_t ActivityId = 0;
  GameTicket Ticket;
};

struct ActivityFinishResult : race::FinishResult {
  std::int32_t Score = 0;  // points of a relay
  progression::ActivityChange ActivityChange;

  BOOST_DESCRIBE_CLASS(ActivityFinishResult, (FinishResult), (Score), (), ())
};

// A race of a timed activity. Afterwards, the activity's main screen opens.
class ActivityPipeline : public race::GamePipeline {
 public:
  void Init(std::shared_ptr<race::GameData> gameData) override;
  void Dispose() override;
  void ShowModeScreen() override;
  void DoResultViewShow() override;
  // Converts the finish push of a time trial or a relay.
  template <class Message>
  static std::shared_ptr<race::FinishResult> ReadResult(const Message& message) {
    auto result = std::make_shared<ActivityFinishResult>();
    race::FinishResultUtil::Parse(*result, message.commonpvefinishresp());
    result->ActivityChange =
        progression::ActivityChangeUtil::ToActivityChange(message.activitychangeresp());
    return result;
  }

 protected:
  virtual const ActivityRaceManager& GetManager() const = 0;
  virtual void ShowMain(ActivityRaceCtx context) = 0;
  virtual void ShowComplete(ActivityCompleteCtx context) = 0;
  // Returns the action that runs when the finish view closes.
  std::function<void()> MakeContinueAction();

 private:
  std::vector<race::SettlementCnd> GetMedals(std::int32_t activityId) const;
  void OnAthleteReachFinish(const core::EventAthleteReachFinish& event);
};

}  // namespace racer::modes
