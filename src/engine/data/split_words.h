#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

namespace racer::engine {

// Returns the words of a text that are separated by spaces.
inline std::vector<std::string_view> SplitWords(std::string_view text) {
  std::vector<std::string_view> words;
  while (!text.empty()) {
    const std::size_t end = std::min(text.find(' '), text.size());
    if (end > 0) words.push_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return words;
}

}  // namespace racer::engine
