#pragma once

#include <map>
#include <vector>

#include "core/items/reward_data.h"
#include "server/table.h"

namespace racer::server {

// The rules of homes: assets/server/home.json.
struct HomeRules {
  struct GameReward {
    int perDay = 0;
    std::map<int, std::vector<core::RewardData>> rewards;  // by game, for each stage
    BOOST_DESCRIBE_CLASS(GameReward, (), (perDay, rewards), (), ())
  };
  struct Strangers {
    int count = 0;
    BOOST_DESCRIBE_CLASS(Strangers, (), (count), (), ())
  };
  struct Praise {
    int perDay = 0;
    BOOST_DESCRIBE_CLASS(Praise, (), (perDay), (), ())
  };
  GameReward gameReward;
  Strangers strangers;
  Praise praise;
  std::map<int, int> places;     // how many athletes can use each piece of furniture
  std::vector<int> switches;     // furniture that can be switched on and off
  std::int64_t maxDistance = 0;  // distance of furniture from the middle of the home
  BOOST_DESCRIBE_CLASS(HomeRules, (),
                       (gameReward, strangers, praise, places, switches, maxDistance), (), ())

  static const HomeRules& Get() { return GetServerRules<HomeRules, "home.json">(); }
};

}  // namespace racer::server
