#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// Which way a text runs.
enum class Direction : std::uint8_t {
  Rightwards,  // as Latin letters
  Leftwards,   // as Arabic and Hebrew ones
  Number,      // to the right within what runs to the left
};

// One for each byte of the text; none when all runs to the right. Names that run to the left turn
// nothing around them.
void FindDirections(std::string_view text, std::vector<Direction>& directions);

// The text with brackets that open to the left where it runs there.
std::string MirrorBrackets(std::string_view text, const std::vector<Direction>& directions);

}  // namespace racer::engine
