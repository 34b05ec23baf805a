#pragma once

#include <cstdint>

namespace racer::net {

// Whether the value is in the row's range.
template <class Row>
bool InRange(const Row& row, std::int64_t value) {
  return value >= row.Start && (value < row.End || row.End == -1);
}

}  // namespace racer::net
