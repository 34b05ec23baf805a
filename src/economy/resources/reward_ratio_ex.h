#pragma once

#include <string>

#include "engine/data/format.h"
#include "net/config/athlete_records.h"

namespace racer::economy {

// Formats the drop rates of a gacha machine.
struct RewardRatioEx {
  // Returns a text such as "12.5%".
  static std::string GetDisRate(const net::RewardRatio& ratio) {
    return engine::Format("{0}%", static_cast<float>(ratio.Rate) / 1000);
  }
  static core::RewardData ToReward(const net::RewardRatio& ratio) {
    return {ratio.Id, ratio.Count};
  }
};

}  // namespace racer::economy
