/*
 * Declares simple HUD parts that share one interface, so that a handler can drive them without
 * knowing their types. RunUIView supplies defaults that switch the component's own object on and
 * off; subclasses override just the steps where they differ. A part gets its data in InitView,
 * becomes visible in ShowView and lets go of its sources in DisposeView.
 */
#pragma once

#include "core/events/race_events.h"
#include "engine/scene/scene_object.h"
#include "race/hud/i_run_view.h"
#include "race/room/unit_states.h"

namespace racer::engine {
class Text;
}

// The small parts of the HUD.
namespace racer::race {

class SettlementCndView;

// A part that appears without animation.
class RunUIView : public engine::Component, public IRunView {
 public:
  void InitView() override {}
  void DisposeView() override {}
  void ShowView() override { GetObject().SetActive(true); }
  void HideView() override { GetObject().SetActive(false); }

 private:
  BOOST_DESCRIBE_CLASS(RunUIView, (Component), (), (), ())
};

// Shows the quality of the connection.
class RunUIAnalyzer : public RunUIView {
 public:
  RunViewType GetViewType() const override { return RunViewType::Analyzer; }

 private:
  BOOST_DESCRIBE_CLASS(RunUIAnalyzer, (RunUIView), (), (), ())
};

// The button that leaves the race. Once an event has disabled it, it stays hidden however often
// the HUD is shown.
class RunUIQuit : public RunUIView {
 public:
  RunViewType GetViewType() const override { return RunViewType::Quit; }
  void InitView() override;
  void DisposeView() override;
  // Replaces the base version, which would activate the object regardless of ForceDisable.
  void ShowView() override { GetObject().SetActive(!ForceDisable); }
  void QuitClick();

 private:
  void DisableQuit(const core::EventForceDisableQuit&);

  // Set by DisableQuit; nothing in this class sets it back.
  bool ForceDisable = false;
  BOOST_DESCRIBE_CLASS(RunUIQuit, (RunUIView), (QuitClick), (), ())
};

// The player's rank: "3 /8"
class RunUIRankTopRight : public RunUIView {
 public:
  RunViewType GetViewType() const override { return RunViewType::Rank_TopRight; }
  void InitView() override;
  void DisposeView() override;

 private:
  void UpdateRank(const UnitStateMap& unitStateMap);

  engine::Ref<engine::Text> totalRankText, playerRankText;
  // The rank now in playerRankText; 0 until a frame brings another one.
  int shownRank = 0;
  BOOST_DESCRIBE_CLASS(RunUIRankTopRight, (RunUIView), (), (), (totalRankText, playerRankText))
};

// The clock of the race. It counts frames, so it stops while no frames arrive.
class RunUIRunningTime : public RunUIView {
 public:
  RunViewType GetViewType() const override { return RunViewType::RunningTime; }
  // Only permits the clock to run. It advances when the race is running as well.
  void InitView() override { EnableRecordTime = true; }
  void DisposeView() override { EnableRecordTime = false; }
  void ShowView() override;
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::Text> runningTimeText;
  bool EnableRecordTime = false;
  // Frames since the start at the last redraw, not the race's own frame number.
  int shownFrame = 0;
  BOOST_DESCRIBE_CLASS(RunUIRunningTime, (RunUIView), (), (), (runningTimeText))
};

// Shows the conditions that earn the player stars in this race.
class RunUISettlementStar : public RunUIView {
 public:
  RunViewType GetViewType() const override { return RunViewType::Settlement_Star; }
  void InitView() override;
  void ShowView() override { SetShown(true); }
  void HideView() override { SetShown(false); }

 private:
  // Switches the object of settlementCndView instead of this component's own, which is why
  // ShowView and HideView are both overridden.
  void SetShown(bool value);

  engine::Ref<SettlementCndView> settlementCndView;
  BOOST_DESCRIBE_CLASS(RunUISettlementStar, (RunUIView), (), (), (settlementCndView))
};

}  // namespace racer::race
