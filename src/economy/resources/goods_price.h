#pragma once

#include <string>

#include "core/items/reward_data.h"

namespace racer::economy {

// What something costs: an item, or real money when the phone's store has a product for it.
struct GoodsPrice {
  std::string Sku;  // the store's product
  core::RewardData Price;

  bool IsSkuPurchase() const { return !Sku.empty(); }
};

}  // namespace racer::economy
