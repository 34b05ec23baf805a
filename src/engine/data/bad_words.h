#pragma once

#include <string_view>

namespace racer::engine {

// True when the text holds a word of assets/bad_words.txt, whatever its case, in any language.
bool HasBadWord(std::string_view text);

}  // namespace racer::engine
