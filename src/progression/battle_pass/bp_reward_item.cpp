/*
 * Draws one reward of a tier and decides what a click on it does. The look follows from the track,
 * the status and whether the pass is active. Setup shows a state at once, while Refresh compares
 * it with the previous one and animates a claim or an unlock.
 */
#include "progression/battle_pass/bp_reward_item.h"

#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"

namespace racer::progression {

using economy::RewardStatus;
using engine::Ease;
using engine::Tween;

RACER_COMPONENT(BpRewardItem);

void BpRewardItem::Setup(const core::RewardData& data, BPType newType, RewardStatus newStatus,
                         bool isActive) {
  type = newType;
  status = newStatus;
  isPassActive = isActive;
  reward->Setup(data);
  reward->OnClickAction = [this] { OnClick(); };
  nameText->SetText(ui::ResDisplayHandler::GetNameText(data.ItemId));
  nameText->SetFace(type == BPType::Advance ? "white" : "ink");
  claimBar->Setup(status);
  ShowState();
}

void BpRewardItem::ShowState() {
  const bool isOpen = type == BPType::Normal || isPassActive;
  const bool isClaimable = isOpen && status == RewardStatus::CanClaim;
  // An unlock animation shrinks the lock to 0. Without this reset, a reused item could show its
  // lock at the wrong size or not at all.
  Tween::KillAll(lockObj->GetTransform());
  lockObj->GetTransform().SetLocalScale(1);
  // A paid reward with status CanClaim keeps its lock until the pass is active.
  lockObj->SetActive(status != RewardStatus::Claimed && !isClaimable);
  canClaimObj->SetActive(isClaimable);
  claimPlate->SetActive(isClaimable);
}

void BpRewardItem::Refresh(RewardStatus newStatus, bool isActive) {
  const RewardStatus before = std::exchange(status, newStatus);
  // Read before ShowState changes the lock.
  const bool wasLocked = lockObj->IsActive();
  isPassActive = isActive;
  if (status == RewardStatus::Claimed && before != status) claimBar->ClaimRewards();
  ShowState();
  if (wasLocked && !lockObj->IsActive()) PlayClaimEffect();
}

// Removes the lock and shows that the reward can be claimed.
void BpRewardItem::PlayClaimEffect() {
  // The lock also disappears when a reward becomes claimed; then the plate is hidden and there is
  // nothing to animate.
  if (!claimPlate->IsActive()) return;
  lockObj->SetActive(true);
  engine::Sequence(lockObj->GetTransform())
      .Append(Tween::Scale(*lockObj, 1.3f, 4 / 15.0f).SetEase(Ease::OutCubic))
      .Append(Tween::Scale(*lockObj, 0, 0.2f).SetEase(Ease::InOutSine))
      .OnComplete([lock = lockObj] { lock->SetActive(false); });
  // The lock needs 4/15 + 0.2, about 0.47 seconds. The glow starts at 0.4, so the two overlap
  // slightly.
  for (const auto& part : {canClaimObj, claimPlate}) {
    part->GetTransform().SetLocalScale(0);
    Tween::Scale(*part, 1, 2 / 15.0f).SetDelay(0.4f).SetEase(Ease::OutBack);
  }
}

void BpRewardItem::OnClick() {
  const bool isOpen = type == BPType::Normal || isPassActive;
  // Tested before the status, so a paid reward asks for the purchase even if its tier is reached.
  if (!isOpen) return core::TipsDialog::ShowDialog(engine::Localise("label_bp_des_purchase"));
  switch (status) {
    case RewardStatus::Locked:
      return core::TipsDialog::ShowDialog(engine::Localise("label_bp_des_tier"));
    case RewardStatus::CanClaim:
      return OnClickAction();
    default:
      return reward->ShowBubbleTip();
  }
}

}  // namespace racer::progression
