#pragma once

#include <memory>
#include <vector>

#include "economy/resources/goods_price.h"
#include "net/ws/pb.h"

namespace racer::economy {

// What the player is told about a goods beside its card.
enum class GoodsHintType { None = 0, EnoughCost = 1 };

// Something that the shop sells.
struct GoodsViewModel : GoodsPrice {
  std::int32_t GoodsId = 0;
  std::string StyleId;        // of its card
  std::int32_t BuyLeft = 0;   // 0: sold out; below 0: no limit
  std::int32_t MaxCnt = 0;    // of the limit
  std::int32_t Discount = 0;  // per cent
  std::int32_t LimitType = 0;
  bool IsFree = false;
  std::int32_t OrderIndex = 0;
  std::vector<core::RewardData> Items;         // what the player gets
  std::vector<core::RewardData> DisplayItems;  // what the card shows, its main item first
  std::vector<core::RewardData> ExtraRewards;  // on top
  GoodsHintType HintType = GoodsHintType::None;

  // An empty one when there is nothing to show.
  core::RewardData GetMainItem() const {
    return DisplayItems.empty() ? core::RewardData() : DisplayItems.front();
  }
};

// A push replaces it; who shows it gets the new one with EventGoodsUpdate.
using Goods = std::shared_ptr<const GoodsViewModel>;

struct GoodsViewModelExt {
  // Without its place in the order.
  static GoodsViewModel ToGoodsViewModel(const pb::GoodsItem& item);
};

}  // namespace racer::economy
