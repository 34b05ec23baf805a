#pragma once

#include <cstdint>
#include <string>

#include "economy/shop/goods_view_model.h"

namespace racer::economy {

struct WindowViewModel;
class ShopGoodsItemBase;
class ShopTabView;
class ShopWindowItemBase;

// Handles all purchases, wherever they are offered.
struct ShopHandler {
  // Opens the app store for goods that it sells. For all other goods, asks the player to confirm,
  // and makes the purchase if they can afford it.
  static void OnPurchaseClick(const Goods& goods);
  // Returns whether any of the goods can be bought now. If not, tells the player why.
  static bool CheckOnSale(const std::vector<std::int32_t>& goodsIds);
  // Buys without asking for confirmation.
  static void DoPurchase(const Goods& goods);
  // Converts `consumeItemId` into `itemCount` of `itemId`. The server knows the rate.
  static void DoItemConvert(std::int32_t itemId, std::int32_t itemCount,
                            std::int32_t consumeItemId);

  // Return the template for a style, or null if there is none.
  static const ShopTabView* TryGetTabView(const std::string& styleId);
  static const ShopWindowItemBase* TryGetWindowItem(const std::string& styleId);
  static const ShopGoodsItemBase* TryGetGoodsItem(const std::string& styleId);
  static const ShopGoodsItemBase* TryGetGoodsHomeItem(const std::string& styleId);

  // Returns the name under which the shop offers the goods, in the player's language.
  static std::string GetTitle(const GoodsViewModel& goods);

  // Loads the card's template and the icon that the card shows at this index of a window.
  static void PreloadGoodsItem(const GoodsViewModel& goods, std::int32_t index);

  // The IDs of the athletes and skins in a window, such as "102_1002". Part of the names of the
  // pack's dialog and images.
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
