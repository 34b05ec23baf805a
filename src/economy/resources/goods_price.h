#pragma once

#include <string>

#include "core/items/reward_data.h"

namespace racer::economy {

// A price: an amount of an item, or real money if the app store has a product for it. Otherwise
// free.
struct GoodsPrice {
  std::string Sku;  // product ID in the app store
  core::RewardData Price;

  bool IsSkuPurchase() const { return !Sku.empty(); }
  bool IsPaidWithItem() const { return !IsSkuPurchase() && Price.ItemCnt > 0; }
};

}  // namespace racer::economy
