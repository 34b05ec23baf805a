#pragma once

#include "core/dialog/dialog.h"
#include "race/flow/game_flow_manager.h"
#include "race/flow/game_report.h"
#include "race/results/complete_panel.h"

namespace racer::modes {

// The result of a race over the podium. Each mode derives its own dialog. `Context` must have a
// RoomDetail and a FinishResult. The template includes Race/complete_panel with next="ClickClose".
template <class Context>
class RaceCompleteDialog : public core::Dialog<Context> {
 public:
  explicit RaceCompleteDialog(net::CompetitionType type) : type(type) {}

  void Show() override {
    this->ShowBase();
    race::GameReport::BattleReport(race::GameReportEvents::BattleResult, type);
  }
  void ClickClose() {
    race::GameReport::BattleReport(race::GameReportEvents::BattleContinue, type);
    race::GameFlowManager::Instance().QuitToHome();
    this->Close();  // QuitToHome does not close this dialog if it opened in the lobby
  }
  bool HandleBackEvent() override {
    ClickClose();
    return true;
  }

 protected:
  // `onAnimComplete` runs when the panel has slid in.
  void SetPanel(std::function<void()> onAnimComplete = {}) {
    const race::FinishResult& result = *this->dialogContext.FinishResult;
    completePanel->SetUp({.RoomDetail = this->dialogContext.RoomDetail,
                          .AllRankResult = result.AllRankResult,
                          .BattleTime = result.BattleTime,
                          .MultiplierState = result.MultiplierState,
                          .Rewards = result.Changes,
                          .AcqDistribution = result.AcqDistribution,
                          .OnAnimComplete = std::move(onAnimComplete)});
  }

 private:
  const net::CompetitionType type;
  engine::Ref<race::CompletePanel> completePanel;

  BOOST_DESCRIBE_CLASS(RaceCompleteDialog, (core::Dialog<Context>), (ClickClose), (),
                       (completePanel))
};

}  // namespace racer::modes
