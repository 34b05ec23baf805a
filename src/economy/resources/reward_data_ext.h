/*
 * Converts rewards between network messages and the game's own item list, copying the id and count
 * of each in order.
 */
#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "net/ws/pb.h"

namespace racer::economy {

struct RewardDataExt {
  // The items of a message, in their order.
  static std::vector<core::RewardData> ToRewardData(
      const google::protobuf::RepeatedPtrField<pb::Reward>& rewards) {
    std::vector<core::RewardData> items;
    items.reserve(rewards.size());
    for (const pb::Reward& reward : rewards) {
      // Braces accept no implicit narrowing, so the count is cast to 32 bits explicitly.
      items.push_back({reward.itemid(), static_cast<std::int32_t>(reward.itemcnt())});
    }
    return items;
  }
  // Appends without clearing the field: two items added to a field of three give five.
  static void ToReward(const std::vector<core::RewardData>& items,
                       google::protobuf::RepeatedPtrField<pb::Reward>& rewards) {
    for (const core::RewardData& item : items) {
      pb::Reward& reward = *rewards.Add();
      reward.set_itemid(item.ItemId);
      reward.set_itemcnt(item.ItemCnt);
    }
  }
};

}  // namespace racer::economy
