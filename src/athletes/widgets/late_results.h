#pragma once

#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "core/services/manager.h"
#include "net/ws/pb.h"

namespace racer::athletes {

// Results of draws and star-ups that arrive after the player has left the screen where they paid.
// The lobby shows them one at a time. Until then, they persist across restarts.
class LateResults : public core::Manager {
 public:
  void Init() override;
  // Does nothing without rewards. The prize of a lost draw may be unknown.
  void AddRewards(std::vector<core::RewardData> rewards);
  void ShowNext();

 private:
  struct Result {
    std::vector<core::RewardData> Gains;
    std::string StarUp;  // the result of a star-up in Base64; empty for a draw
    BOOST_DESCRIBE_CLASS(Result, (), (Gains, StarUp), (), ())
  };

  void Add(Result result);
  void Store() const;
  void OnStarUp(const pb::AthleteUpgradeStarResp& result);

  std::vector<Result> waiting;
};

}  // namespace racer::athletes
