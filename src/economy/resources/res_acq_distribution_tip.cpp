/*
 * Fills a bubble with one row per source of an item and then opens it at the given place. The rows
 * come from a pool, and each shows the same item icon with its own count and source name.
 */
#include "economy/resources/res_acq_distribution_tip.h"

#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "ui/items/res_display_handler.h"

namespace racer::economy {

RACER_COMPONENT(ResAcqDistributionItem);
RACER_COMPONENT(ResAcqDistributionTip);

void ResAcqDistributionItem::Setup(std::int32_t itemId, const ResAcqDistribution& source) {
  resIcon->SetIcon(ui::ResDisplayHandler::IconAddress(itemId));
  resCntText->SetText(std::to_string(source.ChannelAcqCnt));
  channelNameText->SetText(source.ChannelName);
}

void ResAcqDistributionTip::ShowTip(std::int32_t itemId,
                                    const std::vector<ResAcqDistribution>& distribution,
                                    engine::Transform& at) {
  titleText->SetText(ui::ResDisplayHandler::GetNameText(itemId));
  // Made on the first call and kept, so that later tips draw their rows from the same pool.
  if (!itemPool) itemPool.emplace(itemPrefab->GetComponent<ResAcqDistributionItem>());
  const auto rows = itemPool->InstantiateAll(static_cast<int>(distribution.size()), *itemRoot);
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->Setup(itemId, distribution[i]);
  tipsBubble->ShowTips(at);
}

}  // namespace racer::economy
