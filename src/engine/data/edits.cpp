/*
 * Computes the edits between two words with a single row of the distance table, which it
 * overwrites in place.
 */
#include "engine/data/edits.h"

#include <algorithm>
#include <numeric>
#include <vector>

namespace racer::engine {

std::size_t CountEdits(std::string_view from, std::string_view to) {
  std::vector<std::size_t> row(to.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (std::size_t i = 0; i < from.size(); ++i) {
    // Keeps the value from the row above and one column to the left, which would otherwise be
    // overwritten.
    std::size_t diagonal = std::exchange(row[0], i + 1);
    for (std::size_t j = 0; j < to.size(); ++j) {
      const std::size_t replaced = diagonal + (from[i] != to[j]);
      diagonal = row[j + 1];
      row[j + 1] = std::min({replaced, diagonal + 1, row[j] + 1});
    }
  }
  return row.back();
}

}  // namespace racer::engine
