#pragma once

#include <cstdint>

namespace racer::roster {

// Fills the roster with athletes of many species, for samples of screens. The first one has the
// given star and level, raced last, and has the ID SampleAthlete.
constexpr std::int32_t SampleAthlete = 103;
void FillSampleRoster(std::int32_t star = 3, std::int32_t lv = 23, int count = 18);

}  // namespace racer::roster
