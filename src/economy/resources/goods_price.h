#pragma once

#include <string>

#include "core/items/reward_data.h"

namespace racer::economy {

// What something costs: an item, or real money when the phone's store has a product for it. Else it
// is free.
struct GoodsPrice {
  std::string Sku;  // the store's product
  core::RewardData Price;

  bool IsSkuPurchase() const { return !Sku.empty(); }
  bool IsPaidWithItem() const { return !IsSkuPurchase() && Price.ItemCnt > 0; }
};

}  // namespace racer::economy
