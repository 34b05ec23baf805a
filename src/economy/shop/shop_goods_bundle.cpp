/*
 * Fills the cards of packs on top of what the base card shows. The plain pack adds its main item
 * and extras, and the discount pack builds on that with a color scheme and a countdown.
 */
#include "economy/shop/shop_goods_bundle.h"

#include "core/kits/collection_kit.h"
#include "economy/resources/reward_display_item.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"

namespace racer::economy {

using core::CollectionKit;

RACER_COMPONENT(ShopGoodsBundleGift);
RACER_COMPONENT(ShopGoodsBundleDiscountGift);

void ShopGoodsBundleGift::Init(const Goods& goods) {
  ShopGoodsItemBase::Init(goods);
  const auto& items = goods->DisplayItems;
  if (mainItem) mainItem->Setup(goods->GetMainItem());
  if (countText) countText->SetText(std::to_string(goods->GetMainItem().ItemCnt));
  for (std::size_t i = 0; i < subItems.size(); ++i) {
    // View i shows display item i + 1, as the first item is not an extra. With three items and
    // four views, two views are filled and two hidden; items beyond the last view are not shown.
    subItems[i]->GetObject().SetActive(i + 1 < items.size());
    if (i + 1 < items.size()) subItems[i]->Setup(items[i + 1]);
  }
  if (label) label->SetActive(goods->Discount < 1);
}

void ShopGoodsBundleDiscountGift::Init(const Goods& goods) {
  ShopGoodsBundleGift::Init(goods);
  // Blue is 1 but its art is at index 0, and Red, 3, uses index 2.
  if (giftType != DiscountGiftType::None) SetGiftType(static_cast<int>(giftType) - 1);
  if (!refreshTime) return;
  // WindowRefreshTime must be set before Init, since the countdown takes it from here.
  timeLeft.Start(*refreshTime, fmt::format("{}_{}", countDownPrefix, goods->GoodsId),
                 WindowRefreshTime, engine::Localise("label_league_finished"));
}

void ShopGoodsBundleDiscountGift::SetGiftType(int artIndex) {
  // One index picks from all three lists, so they must be in the same order.
  if (bg) bg->SetFill(CollectionKit::GetElementSafe(bgs, artIndex));
  for (const auto& ground : rewardBg) {
    ground->SetFill(CollectionKit::GetElementSafe(rewardBgs, artIndex));
  }
  if (gem) gem->SetSprite(CollectionKit::GetElementSafe(gems, artIndex));
}

}  // namespace racer::economy
