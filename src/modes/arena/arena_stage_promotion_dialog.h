#pragma once

#include "modes/arena/arena_screens.h"
#include "progression/stages/stage_promotion.h"

namespace racer::modes {

class ArenaStageItem;

// The score runs into the new stage of the arena, and the badge turns.
class ArenaStagePromoMainPanel : public engine::Component, public progression::IStagePromoPanel {
 public:
  void Setup(const progression::StagePromoVm& value) override;
  void PrepareAnim() override;
  void ShowPanelAnim(std::function<void()> onAnimEnd) override;

 private:
  static constexpr float StartBelow = 431;

  engine::Ref<progression::StagePromoBadge> badge;
  engine::Ref<ArenaStageItem> arenaStageItem;
  engine::Ref<engine::CanvasGroup> wrappedSliderCanvas;
  progression::StagePromoVm vm;
  float panelOriginPos = 0;

  BOOST_DESCRIBE_CLASS(ArenaStagePromoMainPanel, (Component), (), (),
                       (badge, arenaStageItem, wrappedSliderCanvas))
};

// What a season brings from now on.
class ArenaStagePromoDetailPanel : public engine::Component, public progression::IStagePromoPanel {
 public:
  void Setup(const progression::StagePromoVm& vm) override;
  void PrepareAnim() override;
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
