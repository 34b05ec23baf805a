#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace racer::engine {

// Reads the character at the offset and moves the offset behind it. Bytes that are no UTF-8 read as
// U+FFFD, one for each byte.
char32_t NextCharacter(std::string_view text, std::size_t& offset);
void AppendCharacter(std::string& text, char32_t character);

// Lengths that players see, and limits of inputs, count UTF-16 units: most emoji are 2.
int CountUtf16(std::string_view text);
// The longest beginning of at most so many units that ends between two characters.
std::string_view TakeUtf16(std::string_view text, int units);

}  // namespace racer::engine
