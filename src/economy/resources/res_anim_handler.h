#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "net/ws/pb.h"

namespace racer::economy {

// Shows the player what he has gained.
struct ResAnimHandler {
  // Set by the views of gains when the program starts; without them balances just change.
  static inline void (*Play)(const std::vector<core::RewardData>& rewards,
                             pb::ResourceAnimationType type) = nullptr;

  static void ShowAnim(const std::vector<core::RewardData>& rewards,
                       pb::ResourceAnimationType type) {
    if (Play && !rewards.empty()) Play(rewards, type);
  }
};

}  // namespace racer::economy
