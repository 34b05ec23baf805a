#pragma once

#include <cstdint>
#include <map>

namespace racer::ui {

// Counts things by their key.
template <class TKey>
class DictCounter : public std::map<TKey, std::int32_t> {
 public:
  // Returns the new count.
  std::int32_t AddValue(const TKey& key, std::int32_t addValue) { return (*this)[key] += addValue; }
  // Returns the new count. A count below 2 becomes 0, whatever subValue is. A missing key stays
  // missing.
  std::int32_t SubValue(const TKey& key, std::int32_t subValue) {
    const auto found = this->find(key);
    if (found == this->end()) return 0;
    return found->second = found->second < 2 ? 0 : found->second - subValue;
  }
};

}  // namespace racer::ui
