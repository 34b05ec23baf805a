#pragma once

#include <set>
#include <string>

#include "core/dialog/dialog.h"
#include "modes/shared/finish_board_screens.h"
#include "proto/battle_response.pb.h"
#include "race/results/finish_leader_board.h"

namespace racer::core {
struct EventAthleteReachFinish;
struct EventReceiveFinishResult;
}  // namespace racer::core
namespace racer::modes {

// Over the end of a race: who has crossed the line so far. A tap leads on once the result is there.
// Each mode derives its dialog and says what an athlete has earned; the template places
// Race/finish_view.
class FinishBoardDialog : public core::Dialog<FinishBoardCtx> {
 public:
  void Show() override;
  void OnViewClick();
  bool HandleBackEvent() override;

  void OnCreated() override;

 protected:
  void ShowAppearance() override {}
  virtual std::string GetName(const response::AthleteInfo& athlete) const { return athlete.name(); }
  // What stands large at the end of the athlete's row.
  virtual std::string GetExtraText(const response::SingleFinishState& finish) const = 0;
  // The athlete has its row.
  virtual void OnAdded(const response::SingleFinishState&) {}

 private:
  static engine::Task<> LeaveWhenEmpty(engine::Ref<FinishBoardDialog> board);
  void SetContinueView();
  void CompleteAthleteAdd(const response::SingleFinishState& finish);
  void OnAthleteReachFinish(const core::EventAthleteReachFinish& event);
  void OnReceiveFinishResult(const core::EventReceiveFinishResult&) { SetContinueView(); }

  engine::Ref<race::FinishLeaderBoardScroll> scroll;
  engine::Ref<engine::SceneObject> continueView;
  std::set<int> ShownRank;

  BOOST_DESCRIBE_CLASS(FinishBoardDialog, (Dialog<FinishBoardCtx>), (OnViewClick), (),
                       (scroll, continueView))
};

}  // namespace racer::modes
