#pragma once

#include <string>

#include "core/items/reward_data.h"

namespace racer::economy {

// A price: real money if Sku is set, otherwise an amount of an item. An amount of 0 means free.
struct GoodsPrice {
  std::string Sku;  // product ID in the app store
  core::RewardData Price;

  bool IsSkuPurchase() const { return !Sku.empty(); }
  bool IsPaidWithItem() const { return !IsSkuPurchase() && Price.ItemCnt > 0; }
};

}  // namespace racer::economy
