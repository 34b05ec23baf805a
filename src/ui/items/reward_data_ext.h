#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "net/ws/pb.h"

namespace racer::ui {

// Splits and composes item ids, and converts items from and to messages.
struct RewardDataExt {
  static constexpr std::int32_t ConvertId(std::int32_t subId, core::ResMainType mainType) {
    return subId * core::GameConfig::INT_HUNDRED + static_cast<std::int32_t>(mainType);
  }
  static constexpr core::ResMainType ParseMainType(std::int32_t itemId) {
    return static_cast<core::ResMainType>(itemId % core::GameConfig::INT_HUNDRED);
  }
  // Returns the item's number within its kind.
  static constexpr std::int32_t ParseSubId(std::int32_t itemId) {
    return itemId / core::GameConfig::INT_HUNDRED;
  }
  static constexpr core::RewardData Create(core::ResType type, std::int32_t count) {
    return {static_cast<std::int32_t>(type), count};
  }

  // Accepts rewards in messages of the game server and of the battle server.
  template <class Reward>
  static core::RewardData ToRewardData(const Reward& reward) {
    return {reward.itemid(), core::RewardData::ToCount(reward.itemcnt())};
  }
  template <class Reward>
  static std::vector<core::RewardData> ToRewardData(
      const google::protobuf::RepeatedPtrField<Reward>& rewards) {
    std::vector<core::RewardData> items;
    items.reserve(rewards.size());
    for (const Reward& reward : rewards) items.push_back(ToRewardData(reward));
    return items;
  }
  static void ToReward(const std::vector<core::RewardData>& items,
                       google::protobuf::RepeatedPtrField<pb::Reward>& rewards) {
    for (const core::RewardData& item : items) {
      pb::Reward& reward = *rewards.Add();
      reward.set_itemid(item.ItemId);
      reward.set_itemcnt(item.ItemCnt);
    }
  }
};

}  // namespace racer::ui
