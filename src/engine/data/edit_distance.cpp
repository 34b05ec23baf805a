/*
 * Fills the table of distances between the prefixes of both words row by row and keeps just the
 * last two finished rows.
 */
#include "engine/data/edit_distance.h"

#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

namespace racer::engine {

std::size_t GetEditDistance(std::string_view from, std::string_view to) {
  std::vector<std::size_t> last, row(to.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (std::size_t i = 1; i <= from.size(); ++i) {
    const std::vector<std::size_t> before = std::exchange(last, row);
    row[0] = i;
    for (std::size_t j = 1; j <= to.size(); ++j) {
      row[j] = std::min({last[j - 1] + (from[i - 1] != to[j - 1]), last[j] + 1, row[j - 1] + 1});
      // Turning "ab" into "ba" costs 1 here, from before[0] + 1, where two replacements would cost
      // 2.
      const bool isSwapped = i > 1 && j > 1 && from[i - 1] == to[j - 2] && from[i - 2] == to[j - 1];
      if (isSwapped) row[j] = std::min(row[j], before[j - 2] + 1);
    }
  }
  return row.back();
}

}  // namespace racer::engine
