#pragma once

#include <string>
#include <vector>

#include "economy/shop/goods_view_model.h"

namespace racer::net {
struct ResourceCfgBundle;
}

namespace racer::economy {

// Whoever has too little of something is offered the shortest way to it: the goods that fits, all
// goods that hold it, or a change of something else into it.
//
//   if (!ResHandler::ResEnough(cost)) return QuickPurchaseHandler::HandlerResLack(missing);
struct QuickPurchaseHandler {
  static const net::ResourceCfgBundle& GetShopCfg();

  // What is missing and how much of it. Where there is no offer, the player is told where he finds
  // more.
  static void HandlerResLack(const core::RewardData& lack);
  // Whether there was an offer.
  static bool TryQuickPurchase(const core::RewardData& lack);

  static bool TryShowQuickSingle(const core::RewardData& lack);
  static bool TryShowQuickCollection(const core::RewardData& lack);
  static bool TryShowItemConvert(const core::RewardData& lack);

 private:
  static std::vector<Goods> GetAllGoods(std::int32_t itemId);
  // The smallest goods that is enough, or else the largest; null without any.
  static Goods GetClosestLack(const core::RewardData& lack);
  static void ItemConvertClick(const core::RewardData& lack, const core::RewardData& cost);
};

}  // namespace racer::economy
