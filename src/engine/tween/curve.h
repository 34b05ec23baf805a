#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// A value over time that passes smoothly through its keys. In templates, each key has a time and a
// value:
//   enterCurve="0,0 0.7,1.1 1,1"
// A third number sets the slope at the key, which otherwise follows from the neighboring keys.
class Curve {
 public:
  struct Key {
    float time = 0, value = 0, slope = 0;
    friend bool operator==(const Key&, const Key&) = default;
  };

  Curve() = default;                      // a straight line from 0,0 to 1,1
  explicit Curve(std::vector<Key> keys);  // sorts them by time

  // Before the first key and after the last one, the value is constant.
  float Evaluate(float time) const;
  const std::vector<Key>& GetKeys() const { return keys; }
  friend bool operator==(const Curve&, const Curve&) = default;

 private:
  std::vector<Key> keys{{0, 0, 1}, {1, 1, 1}};
};

bool ParseText(std::string_view text, Curve& value);
std::string PrintText(const Curve& value);

}  // namespace racer::engine
