/*
 * Fills a shop window with goods cards and then sets up the widgets on the same object. Init() is
 * shared, while subclasses change which goods are shown and which card templates are used through
 * virtual methods. Refresh() passes changed goods to the cards that show them. An unset
 * goodsItemList means that Init() has not built any cards yet.
 */
#include "economy/shop/shop_window_item.h"

#include "core/services/context.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/view_recycler.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/layout_groups.h"

namespace racer::economy {

RACER_COMPONENT(ShopWindowItemBase);
RACER_COMPONENT(ShopWindowItemBundleVacate);
RACER_COMPONENT(ShopWindowItemHome);
RACER_COMPONENT(ShopWindowWidgetAutoFill);

void ShopWindowItemBase::Init(const WindowViewModel& window, const PurchaseAction& onPurchase) {
  StyleId = window.StyleId;
  // Takes out the old cards for reuse and leaves an empty list in their place. On the first call
  // there is no old list, so value_or supplies one.
  ViewRecycler cache(std::exchange(goodsItemList, Cards()).value_or(Cards()));
  const auto findCard = [this](const std::string& styleId) { return FindCard(styleId); };
  std::int32_t index = 0;
  for (const Goods& goods : GetGoodsViewModels(window)) {
    auto* const card = cache.Take(goods->StyleId, windowPanel->GetObject(), findCard);
    if (card) {
      // Set before Init(), so that the card can already read it there.
      card->WindowRefreshTime = window.RefreshTs;
      card->Init(goods, onPurchase, index);
      goodsItemList->push_back(card);
    }
    // Also counts goods without a card. If the second of three has none, the others get 0 and 2.
    ++index;
  }
  GetObject().SetActive(!goodsItemList->empty());
  // Comes after the cards, because the fillers are moved behind them.
  InitWidget(window);
}

void ShopWindowItemBase::InitWidget(const WindowViewModel& window) {
  for (auto* const widget : GetObject().GetComponents<IShopWindowWidget>()) widget->Init(window);
}

std::vector<Goods> ShopWindowItemBase::GetGoodsViewModels(const WindowViewModel& window) const {
  return core::Context::Services<GoodsManager>().GetGoodsViewModels(window.GoodsIds);
}

const ShopGoodsItemBase* ShopWindowItemBase::FindCard(const std::string& styleId) const {
  return ShopHandler::TryGetGoodsItem(styleId);
}

void ShopWindowItemBase::Refresh(const Goods& goods) {
  if (!goodsItemList) return;
  for (const auto& card : *goodsItemList) {
    if (card && card->GetViewModel()->GoodsId == goods->GoodsId) card->Follow(goods);
  }
}

std::vector<Goods> ShopWindowItemBundleVacate::GetGoodsViewModels(
    const WindowViewModel& window) const {
  std::vector<Goods> goods = ShopWindowItemBase::GetGoodsViewModels(window);
  std::erase_if(goods, [](const Goods& one) { return one->BuyLeft < 1; });
  return goods;
}

void ShopWindowItemBundleVacate::Refresh(const Goods& goods) {
  // The cards take the new goods first; after that the sold-out ones are removed.
  ShopWindowItemBase::Refresh(goods);
  if (goods->BuyLeft >= 1 || !goodsItemList) return;
  std::erase_if(*goodsItemList, [&](const auto& card) {
    const bool isSoldOut = card && card->GetViewModel()->GoodsId == goods->GoodsId;
    // Destroys the object here, because erase_if only drops the reference to it.
    if (isSoldOut) engine::Destroy(&card->GetObject());
    return isSoldOut;
  });
}

const ShopGoodsItemBase* ShopWindowItemHome::FindCard(const std::string& styleId) const {
  return ShopHandler::TryGetGoodsHomeItem(styleId);
}

void ShopWindowWidgetAutoFill::Init(const WindowViewModel& window) {
  const int columns = autoFillGrid->Require<engine::GridLayout>().GetConstraintCount();
  const auto& shop = core::Context::Services<GoodsManager>();
  // With 7 goods in 3 columns, the last row holds 1 and needs 2 fillers; with 6 it is full and
  // needs none. The column count is a divisor and must not be 0.
  const int lastRow = static_cast<int>(shop.GetGoodsViewModels(window.GoodsIds).size()) % columns;
  const std::size_t missing = lastRow == 0 ? 0 : columns - lastRow;
  while (fillers.size() < missing) {
    fillers.push_back(&engine::Instantiate(*autoFillItem, autoFillContent.Get()));
  }
  for (std::size_t i = 0; i < fillers.size(); ++i) {
    // Surplus fillers are hidden and kept for a later Init().
    fillers[i]->SetActive(i < missing);
    fillers[i]->SetSiblingIndex(std::numeric_limits<int>::max());  // after the cards
  }
}

}  // namespace racer::economy
