#pragma once

#include <string_view>

namespace racer::engine {

// Whether the text contains a word of assets/bad_words.txt, in any language. Ignores case, letter
// width and invisible characters.
bool HasBadWord(std::string_view text);
// For names, in which bad words inside longer ones count as well, unless listed as harmless.
bool HasBadWordInName(std::string_view name);

}  // namespace racer::engine
