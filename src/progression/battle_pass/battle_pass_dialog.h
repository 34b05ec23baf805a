/*
 * Declares the season pass dialog, whose private methods all draw from one view model that is
 * replaced as a whole when the pass changes.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "progression/battle_pass/battle_pass_reward_panel.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {

class BattlePassDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnActivateClick();
  void OnIntroductionClick();

  void OnDestroyed() override;

 protected:
  void ShowAppearance() override {}

 private:
  void SetContext();
  void InitPanel();
  void ShowLevel(std::int32_t level, std::int32_t progress);
  void PlayEnterAnim();
  void ShowTimeLeft(std::int32_t seconds);
  void OnInfoChanged(const EventBattlePassUpdate& update);

  engine::Ref<BattlePassRewardPanel> rewardPanel;
  engine::Ref<ui::WrappedSlider> levelSlider;
  engine::Ref<engine::Text> levelText, titleText, timeDown;
  engine::Ref<engine::SceneObject> levelIcon, levelParticle, activate, activated, banner, inputMask;
  BpViewModel viewModel;
  // Empty until Show joins the countdown.
  std::string countDownKey;
  // Set by PlayEnterAnim alone; SetContext tests it to keep off the level bar.
  engine::Tween bpUpgradeSeq;

  // Boost.Describe knows only the members listed here, so a new Ref or click method must be added
  // by hand to be visible through it.
  BOOST_DESCRIBE_CLASS(BattlePassDialog, (Dialog<>), (OnActivateClick, OnIntroductionClick), (),
                       (rewardPanel, levelSlider, levelText, titleText, timeDown, levelIcon,
                        levelParticle, activate, activated, banner, inputMask))
};

}  // namespace racer::progression
