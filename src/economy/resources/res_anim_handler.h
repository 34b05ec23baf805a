#pragma once

#include <functional>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/object.h"
#include "net/ws/pb.h"

namespace racer::economy {

// Shows the player what they have received. Never changes balances: the server has already sent
// them.
struct ResAnimHandler {
  using Rewards = std::vector<core::RewardData>;

  // Shows the rewards as `type` says. By default, currencies fly, and anything with a model is
  // presented full screen first.
  static void ShowAnim(const Rewards& rewards, pb::ResourceAnimationType type);
  static void ShowAnim(const core::RewardData& reward, pb::ResourceAnimationType type) {
    ShowAnim(Rewards{reward}, type);
  }
  // Shows the rewards once the screen has played its animation for them, which takes this many
  // seconds, or as soon as the player leaves the screen.
  static void ShowAnimAfter(engine::Ref<engine::Tracked> screen, float seconds, Rewards rewards);
  // Presents the rewards one by one, each until the player continues. Then their icons fly. Waits
  // until the lobby is on the screen.
  static void ShowAnim3d(const Rewards& rewards);
  // Flies icons to the counters, which count up from the previous balance.
  static void ShowAnim2d(const Rewards& rewards);
  // Presents one reward. The action runs when the player continues, or at once if there is no model
  // to show.
  static void ShowReward(const core::RewardData& reward, std::function<void()> onConfirm);

  static bool Prioritize3D(const core::RewardData& reward);
  // The balance before the reward.
  static std::int64_t CalOriValue(const core::RewardData& reward);

  // Shows rewards that arrived while other rewards were being shown. Called when a reward dialog
  // closes, and by the lobby.
  static void ShowQueuedRewards();

 private:
  static Rewards TakeQueuedRewards();
  static void ShowNext(Rewards rewards, std::size_t index);
};

}  // namespace racer::economy
