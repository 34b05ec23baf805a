/*
 * Plays the promotion to a new trophy stage. Show() turns two trophy amounts into a StagePromoVm,
 * which SetView() passes to the Setup() of the panels before it calls their PrepareAnim(). The
 * main panel then changes its badge and counts the trophies, and its end callback brings in the
 * next panel or closes the dialog. A panel has to call the onAnimEnd that it receives, because the
 * dialog continues from there.
 */
#include "progression/stages/stage_promotion_dialog.h"

#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "net/config/boot_config_manager.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/stages/stage_display_item.h"
#include "progression/stages/stage_handler.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {

using core::RewardData;
using engine::Localise;
using engine::Tween;

RACER_COMPONENT(StagePromoMainPanel);
RACER_COMPONENT(StagePromoDetailPanel);
RACER_COMPONENT(StagePromoResPanel);
RACER_COMPONENT(StagePromotionDialog);

namespace {

// The rows are in stage order. There may be fewer rows than stages.
template <class Row>
std::vector<RewardData> GetRewards(const std::vector<Row>& rows, const net::StageCfg& stage,
                                   std::vector<RewardData> Row::*rewards) {
  // Stages count from 1 and rows from 0, so stage 3 reads rows[2]. Stage 0, or one beyond the
  // rows, gives an empty list.
  const std::int32_t index = stage.Stage - 1;
  return index >= 0 && index < std::ssize(rows) ? rows[index].*rewards : std::vector<RewardData>();
}

void SetShown(engine::CanvasGroup& group, bool isShown) {
  group.SetAlpha(isShown ? 1 : 0);
  // Alpha alone does not stop a group from catching touches, so an invisible panel would still
  // cover what lies behind it.
  group.blocksTouches = isShown;
}

}  // namespace

void StagePromoMainPanel::Setup(const StagePromoVm& value) {
  // Keeps a copy, because the animations still need the values after Show() has returned and its
  // local vm is gone.
  vm = value;
  stageItem->Setup(vm.BeforePromCfg.Stage);
  ShowProgress(vm.BeforePromTrophy, vm.BeforePromCfg);
}

void StagePromoMainPanel::ShowProgress(std::int32_t amount, const net::StageCfg& stage) {
  trophyText->SetText(std::to_string(amount));
  wrappedSlider->SetValue(StagePromoVm::GetProgress(amount, stage));
}

void StagePromoMainPanel::PrepareAnim() {
  // Must be read before the panel moves to its starting position, because ShowPanelAnim() slides
  // it back here.
  restPosition = GetRect().GetAnchoredPosition();
  GetRect().SetAnchoredPosition({0, 150});
  trophyCanvas->SetAlpha(0);
  wrappedSliderCanvas->SetAlpha(0);
}

Tween StagePromoMainPanel::CountTrophies() {
  constexpr float HalfTime = 1 / 6.0f;
  const std::int32_t border = vm.BeforePromCfg.End;
  // Splits the count at the old stage's end, so that both halves fill the bar against their own
  // stage. From 280 to 320 with a border of 300, the bar first fills up to 300 in the old stage,
  // then shows 300 to 320 in the new one.
  return engine::Sequence(*this)
      .Append(Tween::Run(*this, vm.BeforePromTrophy, border, HalfTime,
                         [this](std::int32_t amount) { ShowProgress(amount, vm.BeforePromCfg); }))
      .Append(Tween::Run(*this, border, vm.AfterPromTrophy, HalfTime,
                         [this](std::int32_t amount) { ShowProgress(amount, vm.AfterPromCfg); }));
}

void StagePromoMainPanel::ShowPanelAnim(std::function<void()> onAnimEnd) {
  constexpr float Start = 1 / 15.0f, FadeStart = 7 / 30.0f, FadeTime = 1 / 6.0f;
  // The end callback runs 1/3 s into the slide of 0.5 s, so the next panel already appears while
  // this one is still moving.
  constexpr float SlideTime = 0.5f, EndAfterSlideStart = 1 / 3.0f;
  // The pulse and the fades overlap and are over after 0.4 s. Then the badge's change and the
  // count start together.
  engine::Sequence(*this)
      .Insert(Start, badge->Pulse())
      .Insert(FadeStart, Tween::Fade(*trophyCanvas, 1, FadeTime))
      .Insert(FadeStart, Tween::Fade(*wrappedSliderCanvas, 1, FadeTime))
      .Append(badge->Change([this] { stageItem->Setup(vm.AfterPromCfg.Stage); }))
      .Join(CountTrophies())
      .AppendInterval(1 / 30.0f)
      .Append(Tween::AnchoredMove(*this, restPosition, SlideTime))
      .Join(engine::Sequence(*this)
                .AppendInterval(EndAfterSlideStart)
                .AppendCallback(std::move(onAnimEnd)));
}

void StagePromoDetailPanel::Setup(const StagePromoVm& vm) {
  const net::PvpCfgBundle& table = *net::BootConfigManager::Pvp;
  // Takes the reward list as a pointer to a member, so that one lambda serves two types of rows.
  const auto show = [&](StagePromoRewardPanel& panel, const char* title, const auto& rows,
                        auto rewards) {
    panel.Setup(Localise(title), GetRewards(rows, vm.BeforePromCfg, rewards),
                GetRewards(rows, vm.AfterPromCfg, rewards));
  };
  show(*pvpRewardPanel, "label_rank_up_base", table.PvpReward, &net::RangeRewardCfg::BasicRwd);
  show(*offlineRewardPanel, "label_rank_up_gift", table.IdleRewardCfg,
       &net::OfflineResLvCfg::IdleReward);
}

void StagePromoDetailPanel::PrepareAnim() { SetShown(*canvasGroup, false); }

void StagePromoDetailPanel::ShowPanelAnim(std::function<void()> onAnimEnd) {
  SetShown(*canvasGroup, true);
  // Both panels bump at once, so the end callback waits for 0.2 s, not for twice that.
  engine::Sequence(*this)
      .Append(pvpRewardPanel->Bump())
      .Join(offlineRewardPanel->Bump())
      .OnComplete(std::move(onAnimEnd));
}

// Hides the panel at once, because the next panel takes its place.
void StagePromoDetailPanel::HidePanelAnim(std::function<void()> onAnimEnd) {
  // The order matters: onAnimEnd() shows the next panel, so this one has to be gone before.
  SetShown(*canvasGroup, false);
  onAnimEnd();
}

void StagePromoResPanel::Setup(const StagePromoVm& vm) {
  if (!cards) cards.emplace(cardPre->GetComponent<economy::RewardDisplayItem>());
  // PrepareAnim() and the animations work on these cards, so Setup() has to come first.
  shown = cards->InstantiateAll(static_cast<int>(vm.UnlockResList.size()), *cardRoot);
  for (std::size_t i = 0; i < shown.size(); ++i) shown[i]->Setup(vm.UnlockResList[i]);
}

void StagePromoResPanel::PrepareAnim() {
  SetShown(*canvasGroup, false);
  for (auto* const card : shown) {
    // The cards get their own alpha, because the panel's group becomes visible at once while the
    // cards appear one by one.
    card->Require<engine::CanvasGroup>().SetAlpha(0);
    card->GetTransform().SetLocalScale(0);
  }
}

void StagePromoResPanel::ShowPanelAnim(std::function<void()> onAnimEnd) {
  constexpr float Step = 1 / 15.0f, GrowTime = 7 / 30.0f;
  SetShown(*canvasGroup, true);
  Tween all = engine::Sequence(*this);
  for (std::size_t i = 0; i < shown.size(); ++i) {
    // The third card starts at 2/15 s. A card needs 7/30 s to grow, so neighbors overlap.
    const float start = static_cast<float>(i) * Step;
    all.Insert(start, Tween::Fade(shown[i]->Require<engine::CanvasGroup>(), 1, GrowTime));
    // A card grows to full size, dips to 0.95 and returns, which takes 11/30 s in all.
    all.Insert(start, engine::Sequence(*this)
                          .Append(Tween::Scale(*shown[i], 1, GrowTime))
                          .Append(Tween::Scale(*shown[i], 0.95f, Step))
                          .Append(Tween::Scale(*shown[i], 1, Step)));
  }
  all.OnComplete(std::move(onAnimEnd));
}

void StagePromoResPanel::HidePanelAnim(std::function<void()> onAnimEnd) {
  Tween all = engine::Sequence(*this);
  for (auto* const card : shown) all.Join(Tween::Scale(*card, 0.8f, 1 / 15.0f));
  // The panel stays visible until the cards have shrunk, and just then makes room for the next
  // one.
  all.OnComplete([this, onAnimEnd = std::move(onAnimEnd)] {
    SetShown(*canvasGroup, false);
    onAnimEnd();
  });
}

void StagePromotionDialog::Show() {
  Dialog::Show();
  StagePromoVm vm{.BeforePromTrophy = dialogContext.BeforePromTrophy,
                  .AfterPromTrophy = dialogContext.AfterPromTrophy};
  // If no stage covers the amount, the default row stays in place, so the panels have a row to
  // read either way.
  if (const auto* stage = StageHandler::ConfigByTrophy(vm.BeforePromTrophy)) {
    vm.BeforePromCfg = *stage;
  }
  if (const auto* stage = StageHandler::ConfigByTrophy(vm.AfterPromTrophy))
    vm.AfterPromCfg = *stage;
  // Searches by the start of the new stage, not by the player's trophies: at 320 in a stage from
  // 300, it looks up 300. It therefore needs AfterPromCfg to be set. Without a matching row, the
  // list of unlocked rewards stays empty.
  if (const auto* row = CareerRoadHandler::ConfigByTrophy(vm.AfterPromCfg.Start)) {
    vm.UnlockResList = row->Rewards;
  }
  SetView(vm);
}

}  // namespace racer::progression
