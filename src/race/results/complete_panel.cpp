/*
 * Runs the result panel as a chain of animations. SetUp fills in the ad, rank and time, moves the
 * contents to their starting positions and starts both slides. The end of the bottom slide starts
 * the rewards, whose sequence ends with the growing buttons. Later, when an ad has been watched,
 * an event from the bus multiplies the amounts in the cells that ShowReward created.
 */
#include "race/results/complete_panel.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/kits/collection_kit.h"
#include "core/kits/game_utils.h"
#include "economy/resources/res_acq_distribution_tip.h"
#include "engine/base/find_value.h"
#include "engine/render/texture.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/widgets/scroll_view.h"
#include "progression/advert/ad_manager.h"
#include "race/results/complete_ad.h"
#include "race/results/complete_medal.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

RACER_COMPONENT(CompletePanel);

using engine::Tween;

void CompletePanel::OnCreated() {
  core::Bus().Subscribe<progression::AdRewardMultiplierEvent>(
      engine::Bind<&CompletePanel::EventAdRwdMultiplier>(this));
}

void CompletePanel::OnDestroyed() {
  // The callbacks of these animations capture this, so they must not outlive the panel.
  for (Tween* anim : {&topAnim, &bottomAnim, &rewardSeq}) anim->Kill();
}

void CompletePanel::SetUp(CompletePanelVm value) {
  vm = std::move(value);
  card->SetActive(!vm.Rewards.empty());
  SetAd();
  SetRank();
  AnimReady();
  ShowTopAnim();
  ShowBottomAnim();
}

void CompletePanel::SetAd() {
  if (completeAd) completeAd->Setup({vm.RoomDetail, vm.MultiplierState});
}

void CompletePanel::SetRank() {
  // Skips the time as well, because SetTime is only called from here.
  if (!vm.ShowRank) return;
  const int unitId = GameCoreManager::Instance().GetTrackedUnit();
  const auto* const result = engine::FindValue(vm.AllRankResult, unitId);
  // A unit without a result gets rank 0, which the medal treats as unknown.
  medal->SetRank(result ? result->rank() : 0);
  SetTime();
}

void CompletePanel::SetTime() {
  timeChip->SetActive(vm.BattleTime > 0);
  timeText->SetText(core::GameUtils::TimeFormatToSeconds(vm.BattleTime));
}

void CompletePanel::AnimReady() {
  adBtn->SetLocalScale(0);
  continueBtn->SetLocalScale(0);
  // The current position is the target of the slide, so it is stored before the shift. With y =
  // 100 and animMoveY = 300, the top starts at 400 and returns to 100. A second call during the
  // slide would store a position on the way as the target.
  topPos = topContent->GetAnchoredPosition();
  topContent->SetAnchoredY(topPos.y + animMoveY);
  bottomPos = bottomContent->GetAnchoredPosition();
  bottomContent->SetAnchoredY(bottomPos.y - animMoveY);
}

void CompletePanel::ShowTopAnim() {
  topAnim = Tween::AnchoredMoveY(*topContent, topPos.y, animTime);
}

void CompletePanel::ShowBottomAnim() {
  bottomAnim = Tween::AnchoredMoveY(*bottomContent, bottomPos.y, animTime).OnComplete([this] {
    // Only creates hidden cells and starts the sequence. The first cell appears after an interval,
    // so OnAnimComplete still runs before it.
    ShowReward();
    if (vm.OnAnimComplete) vm.OnAnimComplete();
  });
}

void CompletePanel::ShowReward() {
  rewardSeq.Kill();
  rewardSeq = engine::Sequence(*this);
  if (vm.Rewards.empty()) return ShowBtnAnim(0);
  for (std::size_t i = 0; i < vm.Rewards.size(); ++i) {
    engine::SceneObject& cell = engine::Instantiate(*rewardPrefab, &scrollContent->GetObject());
    cell.SetActive(false);
    boxRewardList.push_back(cell.GetComponent<economy::BoxRewardItem>());
    // Three rewards appear after 0.2, 0.4 and 0.6 seconds, and the buttons start to grow at 0.7.
    // The index fits both vm.Rewards and boxRewardList, because cells are added in the order of
    // the rewards.
    rewardSeq.AppendInterval(ShowRewardInterval).AppendCallback([this, i] { RewardAnim(i); });
  }
  ShowBtnAnim(0.1f);
}

void CompletePanel::ShowBtnAnim(float interval) {
  const auto grow = [](engine::RectTransform& button) {
    return Tween::Scale(button, 1, 0.2f).SetEase(engine::Ease::Linear);
  };
  rewardSeq.AppendInterval(interval).Append(grow(*continueBtn)).Join(grow(*adBtn));
}

void CompletePanel::RewardAnim(std::size_t curIndex) {
  economy::BoxRewardItem& cell = *boxRewardList[curIndex];
  cell.GetTransform().SetLocalScale(0.1f);
  cell.GetObject().SetActive(true);
  core::AudioController::PlayShotWithLoad("SFX_Chest_Open_Plain_1");
  cell.Setup(vm.Rewards[curIndex], [this](economy::BoxRewardItem& item) { OnRewardClick(item); });
  // If the row is too long, keeps the newest cell visible.
  engine::RebuildLayout(*scrollContent);
  // The width is only valid after the rebuild above, because the cell has just become active. A
  // row that fits keeps its anchors; a longer one is pinned by its right edge, so that older cells
  // move out on the left.
  if (scrollContent->GetWidth() <= scroll->GetViewport().GetWidth()) return;
  scrollContent->SetPivot({1, 0.5f});
  scrollContent->SetAnchors({1, 0.5f}, {1, 0.5f});
  scrollContent->SetAnchoredPosition({0, 0});
}

void CompletePanel::OnRewardClick(economy::BoxRewardItem& cell) {
  const std::int32_t itemId = cell.GetRewardData().ItemId;
  distributionTip->ShowTip(itemId, engine::GetValue(vm.AcqDistribution, itemId),
                           cell.GetTransform());
}

void CompletePanel::EventAdRwdMultiplier(const progression::AdRewardMultiplierEvent& event) {
  for (const auto& [itemId, multiplier] : event.ItemMultiplierRwd) {
    const auto cell = std::ranges::find_if(
        boxRewardList, [&](const auto& c) { return c && c->GetRewardData().ItemId == itemId; });
    // The event can name items that have no cell here.
    if (cell == boxRewardList.end()) continue;
    // A cell with 50 items and a multiplier of 3 changes to 150.
    const core::RewardData multiplied{itemId, (*cell)->GetRewardData().ItemCnt * multiplier};
    (*cell)->RewardMultiple(multiplied, multiplier, 0.5f);
  }
}

}  // namespace racer::race
