/*
 * Fills reward cells and rows of them. A panel takes its cells from a pool and hands one reward to
 * each; the cell sets its icon and texts, then lets the widgets on its object adjust the result.
 * Changes from outside, such as ApplyFace(), have to come after Setup(), which would overwrite
 * them.
 */
#include "economy/resources/reward_display_item.h"

#include "economy/resources/image_loader.h"
#include "economy/resources/reward_widgets.h"
#include "economy/resources/source_manager.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"

namespace racer::economy {

RACER_COMPONENT(RewardDisplayItem);
RACER_COMPONENT(RewardDisplayPanel);

void RewardDisplayItem::Setup(const core::RewardData& reward) {
  rewardData = reward;
  ImageLoader::SetResIconSprite(*icon, reward.ItemId, iconDisplayMode);
  if (countText) {
    countText->SetText(ui::ResDisplayHandler::GetRewardCountText(reward, countDisplayMode));
  }
  if (nameText) nameText->SetText(ui::ResDisplayHandler::GetNameText(reward.ItemId));
  // Runs last, as widgets may replace, move or resize the icon set above. If two widgets change
  // the same thing, the later one wins.
  for (auto* const widget : GetObject().GetComponents<IRewardDisplayWidget>()) {
    widget->BuildUp(*this, rewardData);
  }
}

void RewardDisplayItem::ApplyFace(const std::string& face) {
  // A cell without a background widget ignores the face.
  auto* const ground = GetObject().GetComponent<RewardBgWidget>();
  if (ground && !face.empty()) ground->SetFace(face);
}

// Setup() leaves OnClickAction alone, so a cell that is set up again keeps its handler.
void RewardDisplayItem::OnClickEvent() { OnClickAction ? OnClickAction() : ShowBubbleTip(); }

void RewardDisplayItem::ShowBubbleTip() {
  if (rewardData.ItemId) ResSourceHandler::ShowResourceTip(rewardData, GetTransform(), bubblePos);
}

void RewardDisplayPanel::Setup(const std::vector<core::RewardData>& rewards) {
  if (!itemPool) itemPool.emplace(rewardDisplayPrefab->GetComponent<RewardDisplayItem>());
  const auto cells = itemPool->InstantiateAll(static_cast<int>(rewards.size()), *costContent);
  for (std::size_t i = 0; i < cells.size(); ++i) cells[i]->Setup(rewards[i]);
}

std::vector<RewardDisplayItem*> RewardDisplayPanel::GetDisplayItems() const {
  // Before the first Setup() there is no pool, and the result is empty.
  return itemPool ? itemPool->GetAllActivationItem() : std::vector<RewardDisplayItem*>();
}

}  // namespace racer::economy
