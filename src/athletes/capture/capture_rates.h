#pragma once

#include <vector>

#include "net/config/athlete_records.h"

namespace racer::athletes {

// A rarity in the capsule machine, with its drop rate and athletes.
struct GachaRateGroup {
  net::RarityType Rarity = net::RarityType::None;
  std::int32_t Rate = 0;                  // thousandths of a percent
  std::int32_t StarNum = 0;               // initial stars of its athletes
  std::vector<net::RewardRatio> Animals;  // locked athletes come last
};

// Rarest first. A rarity has a rate of 0 while all of its athletes are locked.
std::vector<GachaRateGroup> GetAnimalRates(const net::CaptureRandomCfg& machine,
                                           std::int32_t maxTrophy);

}  // namespace racer::athletes
