/*
 * Fills and animates the two panels of an arena stage promotion. The main panel starts as the
 * completed old stage and changes to the new one, and the detail panel presents the season
 * rewards. In both, PrepareAnim sets the hidden or lowered start state that ShowPanelAnim then
 * leaves, so it has to run first. Each ShowPanelAnim reports through its callback when the next
 * step may begin.
 */
#include "modes/arena/arena_stage_promotion_dialog.h"

#include "engine/data/localisation.h"
#include "modes/arena/arena_stage_item.h"
#include "modes/arena/arena_util.h"

namespace racer::modes {

using core::RewardData;
using engine::Ease;
using engine::Tween;

RACER_COMPONENT(ArenaStagePromoMainPanel);
RACER_COMPONENT(ArenaStagePromoDetailPanel);
RACER_COMPONENT(ArenaStagePromotionDialog);

// Shows the old stage as completed. ShowPanelAnim then changes to the new one.
void ArenaStagePromoMainPanel::Setup(const progression::StagePromoVm& value) {
  // Keeps a copy, since the callbacks in ShowPanelAnim read it long after this call has returned.
  vm = value;
  arenaStageItem->SetStageIcon(vm.BeforePromCfg);
  arenaStageItem->SetProgressText(std::to_string(vm.BeforePromCfg.End));
  arenaStageItem->GetWrappedSlider().SetValue(1);
}

void ArenaStagePromoMainPanel::PrepareAnim() {
  wrappedSliderCanvas->SetAlpha(0);
  // Reads the resting height before moving the panel down. It must be at rest here, or the slide
  // in ShowPanelAnim would end too low.
  panelOriginPos = GetRect().GetAnchoredPosition().y;
  GetRect().SetAnchoredY(panelOriginPos - StartBelow);
}

void ArenaStagePromoMainPanel::ShowPanelAnim(std::function<void()> onAnimEnd) {
  constexpr float SlideTime = 0.5f, EndAfterSlideStart = 1 / 3.0f;
  // The old badge pulses while the slider fades in. The slider is then reset, empty for a normal
  // stage and full for one without an upper limit, before the score runs and the badge changes.
  // Last, the panel slides up. The callback fires 1/3 second into that half-second slide, so what
  // follows overlaps its end.
  engine::Sequence(*this)
      .Append(badge->Pulse())
      .Join(Tween::Fade(*wrappedSliderCanvas, 1, 1 / 6.0f))
      .AppendCallback(
          [this] { arenaStageItem->GetWrappedSlider().SetValue(vm.AfterPromCfg.End < 1 ? 1 : 0); })
      .Append(arenaStageItem->SliderAnimSeq(vm))
      .Join(badge->Change([this] { arenaStageItem->SetStageIcon(vm.AfterPromCfg); }))
      .AppendInterval(1 / 30.0f)
      .Append(Tween::AnchoredMoveY(*this, panelOriginPos, SlideTime).SetEase(Ease::OutBack))
      .Join(engine::Sequence(*this)
                .AppendInterval(EndAfterSlideStart)
                .AppendCallback(std::move(onAnimEnd)));
}

// Rewards that are new in this stage count up from 0.
void ArenaStagePromoDetailPanel::Setup(const progression::StagePromoVm& vm) {
  std::vector<RewardData> before = ArenaUtil::GetSeasonReward(vm.BeforePromTrophy);
  const std::vector<RewardData> after = ArenaUtil::GetSeasonReward(vm.AfterPromTrophy);
  if (before.size() != after.size()) {
    for (const RewardData& reward : after) {
      const bool isKnown = std::ranges::any_of(
          before, [&](const RewardData& old) { return old.ItemId == reward.ItemId; });
      // For example, with 100 of one item before, and 150 of it plus 20 of another after, the
      // second item joins the old list with amount 0.
      if (!isKnown) before.push_back({reward.ItemId, 0});
    }
  }
  rewardPanel->Setup(engine::Localise("label_arena_reward"), before, after);
}

void ArenaStagePromoDetailPanel::PrepareAnim() { canvasGroup->SetAlpha(0); }

void ArenaStagePromoDetailPanel::ShowPanelAnim(std::function<void()> onAnimEnd) {
  // The panel appears at once, without a fade. Only the bump is animated, and the callback waits
  // for its end.
  canvasGroup->SetAlpha(1);
  engine::Sequence(*this).Append(rewardPanel->Bump()).OnComplete(std::move(onAnimEnd));
}

void ArenaStagePromotionDialog::Show() {
  Dialog::Show();
  SetView(dialogContext.StagePromoVm);
}

}  // namespace racer::modes
