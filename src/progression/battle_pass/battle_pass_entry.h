#pragma once

#include "economy/collect/resource_ui_updater.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "ui/home/home_layout.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {

// The season pass in the lobby: its name and the progress to the next tier, which fills as points
// fly in. Template: home/pass_entry.
class BattlePassEntry : public economy::ResourceUIUpdater, public ui::HomeLayoutBase {
 public:
  void Refresh() override;
  void OnClick();

  void OnCreated() override;

 protected:
  void OnOnUpdateTween(std::int64_t value) override;
  void OnUpdateTweenFinish() override;

 private:
  void ShowProgress(std::int32_t progress, std::int32_t max, bool isClaimable);
  void ShowState();
  void OnPass(const EventBattlePassUpdate&) { Refresh(); }

  engine::Ref<engine::Text> bpNameText;
  engine::Ref<ui::WrappedSlider> wrappedSlider;
  engine::Ref<engine::SceneObject> locksObj, lockIcon, claimableStatus;

  BOOST_DESCRIBE_CLASS(BattlePassEntry, (ResourceUIUpdater), (OnClick), (),
                       (bpNameText, wrappedSlider, locksObj, lockIcon, claimableStatus))
};

}  // namespace racer::progression
