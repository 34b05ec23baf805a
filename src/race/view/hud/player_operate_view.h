#pragma once

#include <vector>

#include "race/engine/core/core_data.h"
#include "race/view/hud/i_run_view.h"

namespace racer::race {

// One way in which the player takes part in a race.
class PlayerOperateBase : public engine::Component {
 public:
  virtual bool Unlocked() const = 0;
  virtual void Init() = 0;
  virtual void Stop() = 0;           // the athlete has finished
  virtual void OnUpdate() = 0;       // each rendered frame
  virtual void OnFixedUpdate() = 0;  // each applied frame
  virtual void OnViewShow() = 0;
  virtual void OnViewHide() = 0;
};

// Holds the player's operations: the tap that attacks and the whistle.
class PlayerOperateView : public engine::Component, public IRunView {
 public:
  std::string_view GetViewType() const override { return RunViewType::OperateView; }
  void InitView() override;
  void DisposeView() override {}
  void ShowView() override;
  void HideView() override;

  // Called by the frame engine.
  void OnUpdateOperate();
  void FixedUpdateOperate();
  void OnReachFinish(const AthleteUnitFullData& fullData);
  // An athlete that the server lets run on after all has its operations back.
  void OnRunOn(const AthleteUnitFullData& fullData);
};

}  // namespace racer::race
