#pragma once

#include <cstdint>

namespace racer::roster {

// FillSampleRoster adds athletes of many species, for samples of screens. The first is the player's
// main athlete and has the ID SampleAthlete. `star` and `lv` apply only to this athlete.
constexpr std::int32_t SampleAthlete = 103;
void FillSampleRoster(std::int32_t star = 3, std::int32_t lv = 23, int count = 18);

}  // namespace racer::roster
