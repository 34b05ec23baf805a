#pragma once

#include "core/dialog/dialog.h"
#include "modes/activity_race/activity_race_manager.h"
#include "modes/activity_race/activity_race_screens.h"
#include "net/config/race_records.h"

namespace racer::core {
struct EventMatchCancel;
}  // namespace racer::core
namespace racer::modes {
class AthleteSelectPanel;
struct AthleteSelectCtx;
}  // namespace racer::modes
namespace racer::modes {

// Selects the athlete for an activity race. Stays open during matchmaking, in case it is canceled.
class ActivitySelectDialog : public core::Dialog<ActivityRaceCtx> {
 public:
  explicit ActivitySelectDialog(net::CompetitionType type) : type(type) {}

  void Show() override;
  void ActiveDialog() override;
  void InactiveDialog() override;
  virtual void ClickClose() = 0;  // returns to the activity's main screen
  bool HandleBackEvent() override;

  void OnCreated() override;

 protected:
  virtual ActivityRaceManager& GetManager() const = 0;
  // Sets the title and the resting athletes.
  virtual void FillContext(const ActivityRaceData& data, AthleteSelectCtx& ctx) const = 0;
  // Closes this screen and returns the main screen's context.
  ActivityRaceCtx Leave();

 private:
  void InitView();
  AthleteSelectCtx DescribeRace(const ActivityRaceData& data);
  void OnActivityUpdate(const progression::EventActivityUpdate& update);
  void StarGame();
  void OnMatchCancel(const core::EventMatchCancel&);

  const net::CompetitionType type;
  engine::Ref<AthleteSelectPanel> selectPanel;
  bool isMatching = false;

  BOOST_DESCRIBE_CLASS(ActivitySelectDialog, (Dialog<ActivityRaceCtx>), (ClickClose), (),
                       (selectPanel))
};

}  // namespace racer::modes
