#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace racer::engine {

// Returns the character at the offset and moves the offset past it. Each byte that is not UTF-8
// becomes U+FFFD.
char32_t NextCharacter(std::string_view text, std::size_t& offset);
void AppendCharacter(std::string& text, char32_t character);

// Returns the length in UTF-16 units, in which input limits and the lengths that players see are
// given. Most emoji have 2 units.
int CountUtf16(std::string_view text);
// Returns the longest prefix of at most that many units that ends between two characters.
std::string_view TakeUtf16(std::string_view text, int units);

}  // namespace racer::engine
