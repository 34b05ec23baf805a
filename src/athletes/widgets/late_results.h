#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "core/items/reward_data.h"
#include "core/services/manager.h"
#include "net/ws/pb.h"

namespace racer::athletes {

// What the player has drawn, and what has come of a star-up, when he no longer looks at the screen
// where he paid for it. The lobby shows it, one thing at a time.
class LateResults : public core::Manager {
 public:
  void Init() override;
  void AddGains(std::vector<core::RewardData> gains);
  void ShowNext();

 private:
  void Add(std::function<void()> show);
  void OnStarUp(const pb::AthleteUpgradeStarResp& result);

  std::deque<std::function<void()>> waiting;
};

}  // namespace racer::athletes
