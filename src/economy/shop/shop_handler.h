#pragma once

#include <cstdint>
#include <string>

#include "economy/shop/goods_view_model.h"

namespace racer::economy {

struct WindowViewModel;
class ShopGoodsItemBase;
class ShopTabView;
class ShopWindowItemBase;

// The one way to buy something, from wherever it is offered.
struct ShopHandler {
  // Sold in the phone's store: goes there. Else asks the player first, and buys when he can pay.
  static void OnPurchaseClick(const Goods& goods);
  // As it is sold now; the player may have seen it for long. Null when it is sold out, which he is
  // told.
  static Goods FindOnSale(const Goods& shown);
  // Without a question.
  static void DoPurchase(const Goods& goods);
  // Changes some of an item into another; the server knows the rate.
  static void DoItemConvert(std::int32_t itemId, std::int32_t itemCount,
                            std::int32_t consumeItemId);

  // The templates of a style; null when there is none of that name.
  static const ShopTabView* TryGetTabView(const std::string& styleId);
  static const ShopWindowItemBase* TryGetWindowItem(const std::string& styleId);
  static const ShopGoodsItemBase* TryGetGoodsItem(const std::string& styleId);
  static const ShopGoodsItemBase* TryGetGoodsHomeItem(const std::string& styleId);

  // The athletes and skins in a window, as "102_1002": dialogs and pictures of packs are called so.
  static std::string GetDoubleAnimalKey(const WindowViewModel& window);
  static void ShowDoubleAnimalDialog(const WindowViewModel& window);

 private:
  static void ConfirmDialog(const Goods& goods);
  static void OnRewardExchange(const Goods& goods);
  static void DoBatchExchange(const GoodsViewModel& goods, std::int32_t count);
};

struct ShopDisplayHandler {
  static std::string GetTabTitle(std::int32_t tabId);
};

}  // namespace racer::economy
