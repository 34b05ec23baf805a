#pragma once

#include <boost/describe.hpp>
#include <cstdint>

#include "net/ws/pb.h"

namespace racer::home {

// The games of the home, by the numbers that messages and tables use.
enum class GameModel {
  None = 0,
  GameBoxing = 1,
  GameBasketball = 2,
  GameTreadmill = 3,
  GamePickBoard = 4,
  GameWeightLift = 5,
  GameBeatRun = 6
};
BOOST_DESCRIBE_ENUM(GameModel, None, GameBoxing, GameBasketball, GameTreadmill, GamePickBoard,
                    GameWeightLift, GameBeatRun)

// What hits are worth in a game. The server hears of each StageScore points that are reached and
// may reward them; 0: it does not.
struct HomeGameModelCfg {
  std::int32_t GoodScore = 0, PerfectScore = 0, StageScore = 0;
};
BOOST_DESCRIBE_STRUCT(HomeGameModelCfg, (), (GoodScore, PerfectScore, StageScore))

// The server rewards points that a running game has told it. Published on the app's bus.
struct GameStageReward {
  pb::ItemChangeResp StageReward;
};

}  // namespace racer::home
