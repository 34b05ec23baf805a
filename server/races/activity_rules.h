#pragma once

#include <cstdint>
#include <vector>

#include "core/items/reward_data.h"
#include "server/table.h"

namespace racer::server {

// The timed activities: assets/server/activities.json.
struct ActivityRules {
  using Items = std::vector<core::RewardData>;
  struct Medal {
    int reqValue = 0, level = 0;  // reqValue: a time or a number of points
    Items changes;
    BOOST_DESCRIBE_CLASS(Medal, (), (reqValue, level, changes), (), ())
  };
  // The race of a week. If `rewardRule` is empty, the medals of the initial push are used.
  struct Plan {
    int mapId = 0;
    std::vector<Medal> rewardRule;
    BOOST_DESCRIBE_CLASS(Plan, (), (mapId, rewardRule), (), ())
  };
  struct Week {
    Plan timing, relay;
    BOOST_DESCRIBE_CLASS(Week, (), (timing, relay), (), ())
  };
  // The points and rewards of time trials or relays. `rewards` are paid for each time trial or
  // complete relay.
  struct Race {
    std::vector<int> pointsByRank;
    Items rewards, weeklyPrize;
    BOOST_DESCRIBE_CLASS(Race, (), (pointsByRank, rewards, weeklyPrize), (), ())
  };
  struct Present {
    std::int64_t totalScore = 0;
    Items rewards;
    BOOST_DESCRIBE_CLASS(Present, (), (totalScore, rewards), (), ())
  };
  struct BeatRun {
    std::vector<Present> rewards;
    BOOST_DESCRIBE_CLASS(BeatRun, (), (rewards), (), ())
  };
  std::vector<Week> rotation;
  Race timing, relay;
  BeatRun beatRun;
  BOOST_DESCRIBE_CLASS(ActivityRules, (), (rotation, timing, relay, beatRun), (), ())

  static const ActivityRules& Get() { return GetServerRules<ActivityRules, "activities.json">(); }
};

}  // namespace racer::server
