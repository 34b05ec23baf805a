#pragma once

#include <vector>

#include "net/config/athlete_records.h"

namespace racer::athletes {

// One rarity of the capsule machine: how often it comes, and what it holds.
struct GachaRateGroup {
  net::RarityType Rarity = net::RarityType::None;
  std::int32_t Rate = 0;                  // thousandths of a percent
  std::int32_t StarNum = 0;               // with which its athletes begin
  std::vector<net::RewardRatio> Animals;  // those that the player can't draw yet come last
};

// The rarest first. Rarities of which the player can draw nothing yet never come.
std::vector<GachaRateGroup> GetAnimalRates(const net::CaptureRandomCfg& machine,
                                           std::int32_t maxTrophy);

}  // namespace racer::athletes
