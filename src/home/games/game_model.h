#pragma once

#include <boost/describe.hpp>
#include <cstdint>

#include "net/ws/pb.h"

namespace racer::home {

// The games in the home, numbered as in messages and tables.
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

// The points for hits in a game. Every StageScore points are reported to the server, which may
// reward them; 0 means never.
struct HomeGameModelCfg {
  std::int32_t GoodScore = 0, PerfectScore = 0, StageScore = 0;
};
BOOST_DESCRIBE_STRUCT(HomeGameModelCfg, (), (GoodScore, PerfectScore, StageScore))

// Published on the app's bus when the server rewards points of a running game.
struct GameStageReward {
  pb::ItemChangeResp StageReward;
};

}  // namespace racer::home
