#pragma once

#include <numeric>
#include <vector>

#include "engine/math/random.h"

namespace racer::server {

// Returns the index of a random weight. A weight that is twice as large is chosen twice as often.
// At least one weight must not be 0.
inline std::size_t ChooseByWeight(engine::Random& random, const std::vector<int>& weights) {
  int left = random.Range(0, std::accumulate(weights.begin(), weights.end(), 0));
  std::size_t chosen = 0;
  while (chosen + 1 < weights.size() && (left -= weights[chosen]) >= 0) ++chosen;
  return chosen;
}

}  // namespace racer::server
