#pragma once

#include <string_view>

namespace racer::engine {

// Whether the text contains a word of assets/bad_words.txt, in any language. Ignores case, letter
// width and invisible characters.
bool HasBadWord(std::string_view text);
// For names. Also finds bad words inside longer words, unless assets/bad_words.txt lists the longer
// word as harmless.
bool HasBadWordInName(std::string_view name);

}  // namespace racer::engine
