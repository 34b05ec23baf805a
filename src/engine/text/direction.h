#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// The direction in which text runs.
enum class Direction : std::uint8_t {
  Rightwards,  // like Latin letters
  Leftwards,   // like Arabic and Hebrew letters
  Number,      // to the right, inside text that runs to the left
};

// Finds the direction of each byte. `directions` is empty if all of the text runs to the right. An
// Arabic name in an English text does not change the direction of the text around it.
void FindDirections(std::string_view text, std::vector<Direction>& directions);

// Mirrors the brackets where the text runs to the left.
std::string MirrorBrackets(std::string_view text, const std::vector<Direction>& directions);

}  // namespace racer::engine
