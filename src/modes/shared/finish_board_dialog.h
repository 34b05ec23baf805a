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

// Lists the athletes that have finished so far. A tap leads to the result once it has arrived. Each
// mode derives its own dialog and defines the text of the rows. The template includes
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
  // The large text at the end of the athlete's row.
  virtual std::string GetExtraText(const response::SingleFinishState& finish) const = 0;
  // Called when the row of an athlete has been added.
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
