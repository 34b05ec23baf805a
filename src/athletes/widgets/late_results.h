#pragma once

#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "core/services/manager.h"
#include "net/ws/pb.h"

namespace racer::athletes {

// What the player has drawn, and what has come of a star-up, when he no longer looks at the screen
// where he paid for it. The lobby shows it, one thing at a time; until then it outlives the game.
class LateResults : public core::Manager {
 public:
  void Init() override;
  void AddGains(std::vector<core::RewardData> gains);
  void ShowNext();

 private:
  struct Result {
    std::vector<core::RewardData> Gains;
    std::string StarUp;  // or its result, in Base64
    BOOST_DESCRIBE_CLASS(Result, (), (Gains, StarUp), (), ())
  };

  void Add(Result result);
  void Store() const;
  void OnStarUp(const pb::AthleteUpgradeStarResp& result);

  std::vector<Result> waiting;
};

}  // namespace racer::athletes
