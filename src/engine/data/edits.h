#pragma once

#include <string_view>

namespace racer::engine {

// How many letters have to be changed, added, left out or swapped with the next to make one word of
// the other.
std::size_t CountEdits(std::string_view from, std::string_view to);

}  // namespace racer::engine
