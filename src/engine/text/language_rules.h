#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// Functions that depend on the current language.

// How well a new line can start at an offset. Languages without spaces between words also have
// phrases, which are split only if they are too long for a line, as are names with an underscore.
enum class LineStart : std::uint8_t { Never, InPhrase, InName, Good };
struct LineBreak {
  std::uint32_t offset;
  LineStart start;
};

// Finds where new lines may start, in ascending order.
void FindLineBreaks(std::string_view text, std::vector<LineBreak>& breaks);
std::string ToUpperCase(std::string_view text);

}  // namespace racer::engine
