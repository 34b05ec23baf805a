/*
 * Draws a task as a row with its progress, buttons and rewards, and animates the row into or out
 * of the list. Rows come from a pool, so Setup must reset whatever an earlier task or animation
 * left behind. Taps are passed to `onClick`, which must be set before the first one arrives.
 */
#include "progression/tasks/task_item_view.h"

#include "core/kits/string_kit.h"
#include "economy/resources/image_loader.h"
#include "economy/resources/source_manager.h"
#include "ui/widgets/animated_button.h"

namespace racer::progression {

using economy::RewardStatus;
using engine::Ease;
using engine::Tween;

RACER_COMPONENT(TaskRewardItem);
RACER_COMPONENT(TaskItemView);

void TaskRewardItem::Setup(const core::RewardData& reward, bool isClaimable) {
  // Kept for ShowBubbleTip, which runs later, on a tap.
  rwData = reward;
  economy::ImageLoader::SetResIconSprite(*Icon, reward.ItemId);
  // BgColor needs two entries, or at() throws.
  Bg->SetFill(BgColor.at(isClaimable ? 1 : 0));
  countText->SetText(core::StringKit::NumberFormat(reward.ItemCnt));
}

void TaskRewardItem::ShowBubbleTip() {
  economy::ResSourceHandler::ShowResourceTip(rwData, GetTransform(), {0, 0.7f});
}

void TaskItemView::Setup(TaskPtr task, bool canRefresh) {
  aniTween.Kill();
  // Not in OnCreated, because a hidden list sets up its rows before that.
  if (height == 0) height = layout->GetPreferredHeight();
  // PlayClaim leaves the row with no height and its content at scale 0, so a reused row needs its
  // full size back.
  SetSize(1, 1);
  taskData = std::move(task);
  // Includes claimed tasks, so a row keeps its golden look while it leaves the list.
  const bool isClaimable = taskData->Status != RewardStatus::Locked;
  normalBg->SetActive(!isClaimable);
  claimBg->SetActive(isClaimable);
  claimPar->SetActive(isClaimable);
  claimButton->GetObject().SetActive(isClaimable);
  goButton->SetActive(!isClaimable && taskData->JumpType != ui::RedirectType::None);
  refreshBtn->SetActive(!isClaimable && canRefresh);
  nameText->SetText(TaskExt::GetTaskName(*taskData));
  text->SetText(TaskExt::GetTaskContext(*taskData));
  progressText->SetText(core::StringKit::NumberFormat(taskData->CurProg));
  targetText->SetText(core::StringKit::NumberFormat(taskData->Prog));
  for (const auto& part : {progressText, slash, targetText}) {
    part->SetColor(isClaimable ? canClaimColor : norColor);
  }
  ShowRewards(isClaimable);
  if (taskData->Status == RewardStatus::CanClaim) {
    CommonGuideClick::Register(*this);
  } else {
    CommonGuideClick::UnRegister(*this);
  }
}

void TaskItemView::ShowRewards(bool isClaimable) {
  if (!rewardPool) rewardPool.emplace(rewardTemplate);
  const auto& rewards = taskData->Rewards;
  const auto cells = rewardPool->InstantiateAll(static_cast<int>(rewards.size()), *container);
  for (std::size_t i = 0; i < cells.size(); ++i) cells[i]->Setup(rewards[i], isClaimable);
}

void TaskItemView::SetSize(float share, float contentScale) {
  layout->SetPreferredHeight(height * share);
  content->SetLocalScale(engine::Vector3(contentScale));
}

void TaskItemView::PlayAppear(float delay, std::function<void()> onEnd) {
  SetSize(0.3f, 0);
  // With a delay of 0.3, the row grows from 30% to its full height between 0.3 and 0.6 seconds,
  // while its content scales up until 0.9.
  aniTween = engine::Sequence(*this)
                 .AppendInterval(delay)
                 .Append(Tween::PreferredHeight(*layout, height, 0.3f))
                 .Join(Tween::Scale(*content, 1, 0.6f).SetEase(Ease::OutBack))
                 .OnKill(std::move(onEnd));
}

void TaskItemView::PlayClaim(float delay, std::function<void()> onEnd) {
  // With a delay of 0.12, the content shrinks from 0.12 to 0.62 seconds and the row collapses from
  // 0.32 to 0.62, so both end together.
  aniTween = engine::Sequence(*this)
                 .AppendInterval(delay)
                 .Append(Tween::Scale(*content, 0, 0.5f).SetEase(Ease::InBack))
                 .Insert(delay + 0.2f, Tween::PreferredHeight(*layout, 0, 0.3f))
                 .OnKill(std::move(onEnd));
}

void TaskItemView::OnClickEvent() {
  // The row is on its way out.
  if (taskData->Status == RewardStatus::Claimed) return;
  onClick(taskData, taskData->Status == RewardStatus::CanClaim ? ClickType::Seek : ClickType::Jump);
}

void TaskItemView::OnDisabled() {
  CommonGuideClick::UnRegister(*this);
  // `onEnd` is attached to OnKill and not to completion, as TaskGroupView waits for it before it
  // accepts taps again.
  aniTween.Kill();
}

}  // namespace racer::progression
