#pragma once

#include <string_view>

namespace racer::engine {

// True when the text holds a word of assets/bad_words.txt, in any language, whatever its case and
// however it is typed.
bool HasBadWord(std::string_view text);
// In a name it counts inside longer words, too, unless harmless ones hold it.
bool HasBadWordInName(std::string_view name);

}  // namespace racer::engine
