/*
 * Parses a chord's name into its root and intervals, from which the other methods compute notes. A
 * malformed name is logged, and what can be read of it is used.
 */
#include "engine/audio/chord.h"

#include <fmt/core.h>

#include <algorithm>
#include <regex>

#include "engine/base/log.h"

namespace racer::engine {

Chord::Chord(std::string_view name) {
  static const std::regex form("[A-G]#?(m|maj|sus|dim)?7?");
  if (!std::regex_match(name.begin(), name.end(), form)) {
    LogError(fmt::format("There is no chord \"{}\"", name));
  }
  // The index of a letter is its distance from C in semitones; spaces stand for the black keys.
  constexpr std::string_view Names = "C D EF G A B";
  if (!name.empty()) root = std::max(static_cast<int>(Names.find(name[0])), 0);
  name.remove_prefix(std::min<std::size_t>(1, name.size()));
  if (name.starts_with('#')) {
    ++root;
    name.remove_prefix(1);
  }
  hasSeventh = name.ends_with('7');
  // Has to come before the test for 'm', which would match too.
  if (name.starts_with("maj")) {
    seventh = 11;
  } else if (name.starts_with("sus")) {
    third = 5;
  } else if (name.starts_with("dim")) {
    third = 3;
    fifth = 6;
  } else if (name.starts_with('m')) {
    third = 3;
  }
}

int Chord::GetInterval(int step) const {
  const int steps[] = {0, 2, third, 5, fifth, 9, seventh, 12};
  return steps[std::clamp(step, 1, 8) - 1];
}

std::vector<int> Chord::GetVoicing(int near) const {
  std::vector<int> keys{0, third, fifth};
  if (hasSeventh) keys.push_back(seventh);
  for (int& key : keys) {
    // Ends between near - 5 and near + 6. For G near 0, the keys 7, 11, 14 become -5, -1, 2.
    key += root;
    while (key > near + 6) key -= 12;
    while (key <= near - 6) key += 12;
  }
  return keys;
}

}  // namespace racer::engine
