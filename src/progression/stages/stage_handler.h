#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string>

#include "net/config/player_records.h"

namespace racer::engine {
class Sprite;
}

namespace racer::progression {

// Finds the stage for a number of trophies, or null if there is none. The returned rows are valid
// as long as their table.
struct StageHandler {
  static std::int32_t Trophy();  // the player's trophies
  // If ranges overlap, the later row counts.
  static const net::StageCfg* ConfigByTrophy(std::int32_t trophy);
  static std::int32_t CalStage(std::int32_t trophy);  // 0: none
  // Clamps unknown stages to the first or last one. Returns an empty row if there are no stages.
  static const net::StageCfg& ConfigByStage(std::int32_t stage);
  static bool StagePromotion(std::int32_t before, std::int32_t after);
};

enum class StageDisplayMode { normal = 0, outline = 1 };
BOOST_DESCRIBE_ENUM(StageDisplayMode, normal, outline)

struct StageDisplayHandler {
  static std::string StageIconAddress(const net::StageCfg& stage, StageDisplayMode mode);
  // Falls back to the icon of the first stage.
  static engine::Sprite& GetStageIcon(const net::StageCfg& stage, StageDisplayMode mode);
  static std::string GetStageName(const net::StageCfg& stage);
};

}  // namespace racer::progression
