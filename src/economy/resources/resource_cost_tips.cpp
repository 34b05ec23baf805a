/*
 * Shows prices and gives their counts a warning color when the player has too little.
 * ResourceCostTips fills a pooled row of ResourceCostItem cells, or empties the row and shows a
 * store price or "free", and checks the active cells again whenever a balance changes.
 * ResourceCostTipOne shows a single cost and checks it only in Setup(), so its owner has to call
 * that again after a balance change. Both write their counts through ShowCost().
 */
#include "economy/resources/resource_cost_tips.h"

#include "core/events/event_bus.h"
#include "core/kits/string_kit.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/goods_price.h"
#include "economy/resources/image_loader.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"

namespace racer::economy {

using core::ResMainType;
using core::RewardData;
using engine::Localise;

RACER_COMPONENT(ResourceCostItem);
RACER_COMPONENT(ResourceCostTips);
RACER_COMPONENT(ResourceCostTipOne);

void ShowCost(engine::Text& label, const std::string& cost, bool isEnough,
              const engine::Color& warning) {
  label.SetText(cost);
  // Setting the label's own face again brings back its usual color. Otherwise a warning from an
  // earlier call would stay after the player can afford the price.
  label.SetFace(std::string(label.GetFace()));
  if (!isEnough) label.SetColor(warning);
}

void ResourceCostItem::Setup(const RewardData& cost) {
  data = cost;
  UpdateView();
}

void ResourceCostItem::UpdateView() {
  ImageLoader::SetResIconSprite(*rewardIcon, data.ItemId);
  ShowCost(*rewardCount, ui::ResDisplayHandler::GetRewardCountText(data, countDisplayMode),
           ResHandler::ResEnough(data), warningColor);
}

void ResourceCostTips::OnCreated() {
  core::Bus().Subscribe<EventBalanceChanged>(engine::Bind<&ResourceCostTips::OnBalance>(this));
}

void ResourceCostTips::OnBalance(const EventBalanceChanged&) {
  // A balance can change before the first Setup(), when there is no pool yet.
  if (!itemPool) return;
  for (ResourceCostItem* item : itemPool->GetAllActivationItem()) item->UpdateView();
}

void ResourceCostTips::Setup(const std::vector<RewardData>& costs) {
  // Hidden first, because the overload for a GoodsPrice calls this one and then shows the label
  // again if it needs it.
  skuPriceText->GetObject().SetActive(false);
  if (!itemPool) itemPool.emplace(itemPre->GetComponent<ResourceCostItem>());
  const auto items = itemPool->InstantiateAll(static_cast<int>(costs.size()), *itemParent);
  for (std::size_t i = 0; i < items.size(); ++i) items[i]->Setup(costs[i]);
}

void ResourceCostTips::Setup(const GoodsPrice& price) {
  if (price.IsPaidWithItem()) return Setup(std::vector{price.Price});
  // The empty list clears the cells of an earlier price, so that the label doesn't share the space
  // with them.
  Setup(std::vector<RewardData>());
  skuPriceText->GetObject().SetActive(true);
  if (!price.IsSkuPurchase()) return skuPriceText->SetText(Localise("label_store_free"));
  // The hook stays null until the shop sets it.
  if (SetSkuPrice) SetSkuPrice(*skuPriceText, price.Sku);
}

int ResourceCostTipOne::GetSlot() const {
  switch (data.GetMainType()) {
    case ResMainType::Digital:
      return 0;
    case ResMainType::Fashion:
      return 1;
    case ResMainType::Animal:
      return 2;
    case ResMainType::GameItem:
      return 4;
    default:
      return -1;
  }
}

void ResourceCostTipOne::ShowIcon() {
  const int slot = GetSlot();
  if (slot < 0) return;
  // Also turns off the other slots, since an earlier Setup() may have shown an item of another
  // type.
  for (int i = 0; i < std::ssize(iconImages); ++i) iconImages[i]->SetActive(showIcon && i == slot);
  // Each currency and race item has its own icon. All clothes share one, and so do all athletes.
  if (slot == 0 || slot == 4) {
    ImageLoader::SetResIconSprite(iconImages.at(slot)->Require<engine::Image>(), data.ItemId);
  }
}

std::string ResourceCostTipOne::GetCountText() const {
  // A single piece of clothing reads as "new" instead of 1; two or more show their number.
  if (data.GetMainType() == ResMainType::Fashion && data.ItemCnt == 1) return Localise("label_new");
  // Trophies skip NumberFormat() and show the plain number.
  if (data.GetResType() == core::ResType::Trophy) return Localise("value", data.ItemCnt);
  return Localise("value", core::StringKit::NumberFormat(data.ItemCnt));
}

bool ResourceCostTipOne::Setup(const RewardData& cost) {
  data = cost;
  tipTween.Kill();
  if (bobs) {
    const float height = GetTransform().GetLocalPosition().y;
    tipTween = engine::Tween::LocalMoveY(*this, height + 10, 0.5f)
                   .SetEase(engine::Ease::OutCubic)
                   .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
  }
  ShowIcon();
  // Only checks currencies. Other items, such as race items, can be bought when they are needed.
  const bool isEnough = data.GetMainType() != ResMainType::Digital || ResHandler::ResEnough(data);
  ShowCost(*rewardCount, GetCountText(), isEnough, warningColor);
  return isEnough;
}

}  // namespace racer::economy
