#pragma once

#include <cstddef>
#include <vector>

namespace racer::engine {

// How loud a sound is to the ear, in LUFS: low notes count less than high ones. Each side is a list
// of samples at the rate of tones; silence is far below any sound. For any thread.
float GetWholeLoudness(const std::vector<std::vector<float>>& sides);
// The same of the loudest tenth of a second.
float GetPeakLoudness(const std::vector<std::vector<float>>& sides);

}  // namespace racer::engine
