#pragma once

#include <cstdint>

namespace racer::roster {

// A player who has come far, for samples of screens: athletes of many kinds. The first one has that
// star and level and raced last; its id is 103.
constexpr std::int32_t SampleAthlete = 103;
void FillSampleRoster(std::int32_t star = 3, std::int32_t lv = 23, int count = 18);

}  // namespace racer::roster
