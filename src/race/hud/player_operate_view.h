#pragma once

#include <vector>

#include "engine/tween/tween.h"
#include "race/hud/i_run_view.h"
#include "race/units/core_data.h"

namespace racer::engine {
class CanvasGroup;
}

namespace racer::race {

// Base of the player's controls during a race.
class PlayerOperateBase : public engine::Component {
 public:
  virtual bool Unlocked() const = 0;
  virtual void Init() {}
  virtual void Stop() {}                // when the athlete has finished
  virtual void UpdateOperate() {}       // called for each rendered frame
  virtual void FixedUpdateOperate() {}  // called for each applied frame
  virtual void OnViewShow() {}
  virtual void OnViewHide() {}

 private:
  BOOST_DESCRIBE_CLASS(PlayerOperateBase, (Component), (), (), ())
};

// Holds the player's controls: the tap that attacks, and the whistle.
class PlayerOperateView : public engine::Component, public IRunView {
 public:
  RunViewType GetViewType() const override { return RunViewType::OperateView; }
  void InitView() override;
  void DisposeView() override {}
  void ShowView() override;
  void HideView() override;

  // Called by the frame engine.
  void OnUpdateOperate();
  void FixedUpdateOperate();
  void OnReachFinish(const AthleteUnitFullData& fullData);
  // Called when an athlete runs on, because it had only finished in an extrapolated frame. Restores
  // the HUD and the controls.
  void OnRunResumed(const AthleteUnitFullData& fullData);

 private:
  void FindActiveOperates();

  engine::Ref<engine::CanvasGroup> canvasGroup;
  std::vector<engine::Ref<PlayerOperateBase>> operates;
  std::vector<engine::Ref<PlayerOperateBase>> activeOperates;  // the unlocked controls
  engine::Tween fade;

  BOOST_DESCRIBE_CLASS(PlayerOperateView, (Component), (), (), (canvasGroup, operates))
};

}  // namespace racer::race
