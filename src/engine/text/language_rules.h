#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// What depends on the current language.

// How well a new line can begin somewhere. Languages without blanks between words also have
// phrases, which are split only where no line can hold them.
enum class LineStart : std::uint8_t { Never, InPhrase, Good };
struct LineBreak {
  std::uint32_t offset;
  LineStart start;
};

// Where new lines may begin, in rising order.
void FindLineBreaks(std::string_view text, std::vector<LineBreak>& breaks);
std::string ToUpperCase(std::string_view text);

}  // namespace racer::engine
