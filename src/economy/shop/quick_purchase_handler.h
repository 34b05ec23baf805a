#pragma once

#include <string>
#include <vector>

#include "economy/shop/goods_view_model.h"

namespace racer::net {
struct ResourceCfgBundle;
}

namespace racer::economy {

// Offers a player who lacks an item the shortest way to get it: the best matching goods, all goods
// that contain it, or a conversion from another item.
//
//   if (!ResHandler::ResEnough(cost)) return QuickPurchaseHandler::HandlerResLack(missing);
struct QuickPurchaseHandler {
  static const net::ResourceCfgBundle& GetShopCfg();

  // `lack` is the missing item and amount. If there is no offer, the player is told where to get
  // more.
  static void HandlerResLack(const core::RewardData& lack);
  // These return whether there was an offer.
  static bool TryQuickPurchase(const core::RewardData& lack);

  static bool TryShowQuickSingle(const core::RewardData& lack);
  static bool TryShowQuickCollection(const core::RewardData& lack);
  static bool TryShowItemConvert(const core::RewardData& lack);

 private:
  static std::vector<Goods> GetAllGoods(std::int32_t itemId);
  // The smallest goods item that covers the lack, or else the largest. Null if there is none.
  static Goods GetClosestLack(const core::RewardData& lack);
  static void ItemConvertClick(const core::RewardData& lack, const core::RewardData& cost);
};

}  // namespace racer::economy
