#pragma once

#include <string_view>

namespace racer::engine {

// The edit distance between two words: how many letters must be changed, added, removed or swapped
// with the next.
std::size_t GetEditDistance(std::string_view from, std::string_view to);

}  // namespace racer::engine
