#pragma once

#include <functional>
#include <vector>

#include "core/items/reward_data.h"
#include "net/ws/pb.h"

namespace racer::economy {

// Shows the player what he has gained. It never changes balances: those are the server's and have
// come before.
struct ResAnimHandler {
  using Rewards = std::vector<core::RewardData>;

  // Full screen, as flying icons, or by itself: currencies fly, and what has a model shows itself
  // first.
  static void ShowAnim(const Rewards& rewards, pb::ResourceAnimationType type);
  static void ShowAnim(const core::RewardData& reward, pb::ResourceAnimationType type) {
    ShowAnim(Rewards{reward}, type);
  }
  // One after another shows itself until the player goes on, in front of the lobby; then they fly.
  static void ShowAnim3d(const Rewards& rewards);
  // Their icons fly to the counters, which count up from the balance before the gain.
  static void ShowAnim2d(const Rewards& rewards);
  // One of them; the action runs when the player goes on, or at once when there is nothing to see.
  static void ShowReward(const core::RewardData& reward, std::function<void()> onConfirm);

  static bool Prioritize3D(const core::RewardData& reward);
  // The balance before the gain.
  static std::int64_t CalOriValue(const core::RewardData& reward);

  // What came while something else showed itself. The dialogs of gains call it when they close.
  static void ShowWaiting();

 private:
  static Rewards TakeWaiting();
  static void ShowNext(Rewards rewards, std::size_t index);
};

}  // namespace racer::economy
