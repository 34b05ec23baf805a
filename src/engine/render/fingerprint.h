#pragma once

#include <functional>
#include <string_view>

namespace racer::engine {

// A hash of many values, to find out later whether any of them has changed.
class Fingerprint {
 public:
  template <class T>
  void Add(const T& value) {
    const std::string_view bytes(reinterpret_cast<const char*>(&value), sizeof(value));
    sum = sum * 31 + std::hash<std::string_view>()(bytes);
  }
  bool operator==(const Fingerprint&) const = default;

 private:
  std::size_t sum = 0;
};

}  // namespace racer::engine
