/*
 * Declares the two panels of the arena promotion and the dialog that feeds them its context. Both
 * panels implement the same interface, with Setup for the data, PrepareAnim for the start state
 * and ShowPanelAnim for the motion.
 */
#pragma once

#include "modes/arena/arena_screens.h"
#include "progression/stages/stage_promotion.h"

namespace racer::modes {

class ArenaStageItem;

// Animates the score into the new stage while the badge changes.
class ArenaStagePromoMainPanel : public engine::Component, public progression::IStagePromoPanel {
 public:
  void Setup(const progression::StagePromoVm& value) override;
  // Must run before ShowPanelAnim, which slides back to the position saved here.
  void PrepareAnim() override;
  void ShowPanelAnim(std::function<void()> onAnimEnd) override;

 private:
  // How far under its resting position the panel waits, in anchored units.
  static constexpr float StartBelow = 431;

  engine::Ref<progression::StagePromoBadge> badge;
  engine::Ref<ArenaStageItem> arenaStageItem;
  engine::Ref<engine::CanvasGroup> wrappedSliderCanvas;
  // A copy, because animation callbacks use it after Setup has returned.
  progression::StagePromoVm vm;
  // The resting y position, valid only once PrepareAnim has run.
  float panelOriginPos = 0;

  BOOST_DESCRIBE_CLASS(ArenaStagePromoMainPanel, (Component), (), (),
                       (badge, arenaStageItem, wrappedSliderCanvas))
};

// The season rewards of the new stage.
class ArenaStagePromoDetailPanel : public engine::Component, public progression::IStagePromoPanel {
 public:
  void Setup(const progression::StagePromoVm& vm) override;
  void PrepareAnim() override;
  // Makes the panel visible immediately and calls onAnimEnd when the rewards have finished
  // bumping.
  void ShowPanelAnim(std::function<void()> onAnimEnd) override;

 private:
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<progression::StagePromoRewardPanel> rewardPanel;

  BOOST_DESCRIBE_CLASS(ArenaStagePromoDetailPanel, (Component), (), (), (canvasGroup, rewardPanel))
};

class ArenaStagePromotionDialog
    : public progression::StagePromoDialogBase<ArenaStagePromotionDialogCtx> {
 public:
  void Show() override;

 private:
  BOOST_DESCRIBE_CLASS(ArenaStagePromotionDialog,
                       (progression::StagePromoDialogBase<ArenaStagePromotionDialogCtx>), (), (),
                       ())
};

}  // namespace racer::modes
