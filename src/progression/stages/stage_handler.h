#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string>

#include "net/config/player_records.h"

namespace racer::engine {
class Sprite;
}

namespace racer::progression {

// The trophy stages: which one a number of trophies has reached. Rows live as long as their table;
// null says that there is none.
struct StageHandler {
  static std::int32_t Trophy();  // the player's own
  // Where ranges overlap the later row counts.
  static const net::StageCfg* ConfigByTrophy(std::int32_t trophy);
  static std::int32_t CalStage(std::int32_t trophy);  // 0: none
  // Unknown stages count as the first or the last one; an empty row when there are none at all.
  static const net::StageCfg& ConfigByStage(std::int32_t stage);
  static bool StagePromotion(std::int32_t before, std::int32_t after);
};

enum class StageDisplayMode { normal = 0, outline = 1 };
BOOST_DESCRIBE_ENUM(StageDisplayMode, normal, outline)

struct StageDisplayHandler {
  static std::string StageIconAddress(const net::StageCfg& stage, StageDisplayMode mode);
  // That of the first stage where there is none.
  static engine::Sprite& GetStageIcon(const net::StageCfg& stage, StageDisplayMode mode);
  static std::string GetStageName(const net::StageCfg& stage);
};

}  // namespace racer::progression
