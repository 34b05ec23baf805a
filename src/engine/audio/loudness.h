#pragma once

#include <cstddef>
#include <vector>

namespace racer::engine {

// The perceived loudness of a sound in LUFS, where low notes count less than high ones. `sides` has
// the samples of each channel, at ToneRate. Silence is about -120. Thread-safe.
float GetWholeLoudness(const std::vector<std::vector<float>>& sides);
// The loudness of the loudest tenth of a second.
float GetPeakLoudness(const std::vector<std::vector<float>>& sides);

}  // namespace racer::engine
