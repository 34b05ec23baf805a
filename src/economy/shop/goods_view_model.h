#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "economy/resources/goods_price.h"
#include "net/ws/pb.h"

namespace racer::economy {

// The hint on a goods card. EnoughCost marks goods that the player can afford.
enum class GoodsHintType { None = 0, EnoughCost = 1 };

// Something that the shop sells.
struct GoodsViewModel : GoodsPrice {
  std::int32_t GoodsId = 0;
  std::string StyleId;        // part of the name of its card's template
  std::int32_t BuyLeft = 0;   // 0: sold out; below 0: no limit
  std::int32_t MaxCnt = 0;    // the purchase limit
  std::int32_t Discount = 0;  // percent
  std::int32_t LimitType = 0;
  bool IsFree = false;
  std::int32_t OrderIndex = 0;
  std::vector<core::RewardData> Items;         // what the player gets
  std::vector<core::RewardData> DisplayItems;  // shown on the card, main item first
  std::vector<core::RewardData> ExtraRewards;  // bonus items
  GoodsHintType HintType = GoodsHintType::None;

  bool IsSoldOut() const { return BuyLeft == 0; }
  // Returns an empty reward if there is nothing to show.
  core::RewardData GetMainItem() const {
    return DisplayItems.empty() ? core::RewardData() : DisplayItems.front();
  }
  // The text for goods that are no longer on sale: "owned" for clothes instead of "sold out",
  // because the player may have received them elsewhere.
  std::string_view GetPurchasedTerm() const;
};

// A push replaces the object. Views receive the new one with EventGoodsUpdate.
using Goods = std::shared_ptr<const GoodsViewModel>;

struct GoodsViewModelExt {
  // Leaves OrderIndex at 0.
  static GoodsViewModel ToGoodsViewModel(const pb::GoodsItem& item);
};

}  // namespace racer::economy
