/*
 * Declares the three panels of a stage promotion and the dialog that goes with them. Each panel
 * takes a StagePromoVm in Setup and reports the end of its animation through a callback, so a
 * caller can chain the panels without knowing their durations. The main panel has no HidePanelAnim
 * of its own, and the unlock panel is the one that can report through ReadyToShow that it has
 * nothing to show.
 */
#pragma once

#include "economy/resources/reward_display_item.h"
#include "progression/stages/stage_promotion.h"
#include "progression/stages/stage_screens.h"

namespace racer::ui {
class WrappedSlider;
}

namespace racer::progression {

class StageDisplayItem;

// Counts the trophies up to the end of the old stage and on into the new one, and changes the
// badge.
class StagePromoMainPanel : public engine::Component, public IStagePromoPanel {
 public:
  void Setup(const StagePromoVm& value) override;
  void PrepareAnim() override;
  void ShowPanelAnim(std::function<void()> onAnimEnd) override;

 private:
  // Takes the amount and the stage as arguments instead of reading `vm`, so the same method can
  // draw the old stage and the new one.
  void ShowProgress(std::int32_t amount, const net::StageCfg& stage);
  engine::Tween CountTrophies();

  engine::Ref<StagePromoBadge> badge;
  engine::Ref<StageDisplayItem> stageItem;
  engine::Ref<engine::Text> trophyText;
  engine::Ref<ui::WrappedSlider> wrappedSlider;
  engine::Ref<engine::CanvasGroup> trophyCanvas, wrappedSliderCanvas;
  // Kept as a copy, so the animation doesn't depend on the lifetime of Setup's argument.
  StagePromoVm vm;
  engine::Vector2 restPosition{0};

  BOOST_DESCRIBE_CLASS(StagePromoMainPanel, (Component), (), (),
                       (badge, stageItem, trophyText, wrappedSlider, trophyCanvas,
                        wrappedSliderCanvas))
};

// Shows the new rewards from races and gift boxes.
class StagePromoDetailPanel : public engine::Component, public IStagePromoPanel {
 public:
  void Setup(const StagePromoVm& vm) override;
  void PrepareAnim() override;
  void ShowPanelAnim(std::function<void()> onAnimEnd) override;
  void HidePanelAnim(std::function<void()> onAnimEnd) override;

 private:
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<StagePromoRewardPanel> pvpRewardPanel, offlineRewardPanel;

  BOOST_DESCRIBE_CLASS(StagePromoDetailPanel, (Component), (), (),
                       (canvasGroup, pvpRewardPanel, offlineRewardPanel))
};

// Shows what the new stage unlocks.
class StagePromoResPanel : public engine::Component, public IStagePromoPanel {
 public:
  void Setup(const StagePromoVm& vm) override;
  // Depends on `shown` alone, so the answer is false until that list has been filled.
  bool ReadyToShow() const override { return !shown.empty(); }
  void PrepareAnim() override;
  void ShowPanelAnim(std::function<void()> onAnimEnd) override;
  void HidePanelAnim(std::function<void()> onAnimEnd) override;

 private:
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::SceneObject> cardRoot, cardPre;  // cardPre is a RewardDisplayItem
  std::optional<ui::InstantiatePool<economy::RewardDisplayItem>> cards;
  // Raw pointers that own nothing.
  std::vector<economy::RewardDisplayItem*> shown;

  BOOST_DESCRIBE_CLASS(StagePromoResPanel, (Component), (), (), (canvasGroup, cardRoot, cardPre))
};

// The context carries just the two trophy counts. The stage configs and the unlocked rewards of a
// StagePromoVm have to come from elsewhere.
class StagePromotionDialog : public StagePromoDialogBase<StagePromotionCtx> {
 public:
  void Show() override;

 private:
  BOOST_DESCRIBE_CLASS(StagePromotionDialog, (StagePromoDialogBase<StagePromotionCtx>), (), (), ())
};

}  // namespace racer::progression
