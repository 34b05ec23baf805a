#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// What depends on the current language.

// Offsets at which a line may end, in rising order: where the next line would begin.
void FindLineBreaks(std::string_view text, std::vector<std::uint32_t>& offsets);
std::string ToUpperCase(std::string_view text);

}  // namespace racer::engine
