/*
 * Finds the names that resemble a wanted one and joins them into the tail of an error message.
 * Both sides are compared in lower case and without folders. Each name gets a distance, the near
 * ones are sorted by it, and the list is cut to a fixed length.
 */
#include "app/near_names.h"

#include <numeric>

namespace racer::app {
namespace {

std::string ToLower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  return lower;
}

// How many letters have to be changed, added or left out.
std::size_t CountEdits(std::string_view from, std::string_view to) {
  std::vector<std::size_t> row(to.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (std::size_t i = 0; i < from.size(); ++i) {
    // One row is enough: before each step, row[j + 1] still holds the result for one letter less
    // of `from`, and `diagonal` saves that value before it is overwritten.
    std::size_t diagonal = std::exchange(row[0], i + 1);
    for (std::size_t j = 0; j < to.size(); ++j) {
      const std::size_t replaced = diagonal + (from[i] != to[j]);
      diagonal = row[j + 1];
      row[j + 1] = std::min({replaced, diagonal + 1, row[j] + 1});
    }
  }
  return row.back();
}

// 0 is the same word. Folders don't count, and a part of a name is nearer than a misspelt one.
std::size_t GetDistance(const std::string& wanted, const std::string& name) {
  const std::string file = ToLower(name.substr(name.rfind('/') + 1));
  return file.find(wanted) != std::string::npos ? 1 : 1 + CountEdits(wanted, file);
}

}  // namespace

std::string SuggestNames(const std::string& wanted, const std::vector<std::string>& names) {
  constexpr std::size_t Most = 8;
  const std::string word = ToLower(wanted.substr(wanted.rfind('/') + 1));
  std::vector<std::pair<std::size_t, std::string>> near;
  for (const std::string& name : names) {
    const std::size_t distance = GetDistance(word, name);
    // Distances start at 1, so a word of 6 letters admits 2 edits (1 + 2 <= 1 + 6 / 3), and one of
    // 2 letters admits none.
    if (distance <= 1 + word.size() / 3) near.emplace_back(distance, name);
  }
  std::stable_sort(near.begin(), near.end(),
                   [](const auto& a, const auto& b) { return a.first < b.first; });
  if (near.size() > Most) near.resize(Most);
  std::string list;
  for (const auto& [distance, name] : near) list += (list.empty() ? "; near it are " : ", ") + name;
  return list;
}

}  // namespace racer::app
