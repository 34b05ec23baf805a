/*
 * Evaluates a curve through timed keys by cubic Hermite interpolation, and converts curves from
 * and to text. Evaluate relies on the time order that the constructor establishes. ParseText
 * demands that order from its input and fills in the slopes that the text leaves out.
 */
#include "engine/tween/curve.h"

#include "engine/data/split_words.h"
#include "engine/data/text_form.h"

namespace racer::engine {

Curve::Curve(std::vector<Key> usedKeys) : keys(std::move(usedKeys)) {
  std::ranges::stable_sort(keys, [](const Key& a, const Key& b) { return a.time < b.time; });
}

float Curve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // The two returns above guarantee a key on either side of the time, and that b is later than a,
  // so the length is not zero.
  const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                     [](float t, const Key& key) { return t < key.time; });
  const Key &a = *(next - 1), &b = *next;
  // Slopes are per unit of time, so the length scales them to this segment. With keys 0,0 and 1,1
  // of slope 1, time 0.5 gives 0.125 + 0.375 = 0.5.
  const float length = b.time - a.time, t = (time - a.time) / length, s = 1 - t;
  return s * s * ((1 + 2 * t) * a.value + t * length * a.slope) +
         t * t * ((1 + 2 * s) * b.value - s * length * b.slope);
}

bool ParseText(std::string_view text, Curve& value) {
  std::vector<Curve::Key> keys;
  std::vector<bool> hasSlope;
  for (const std::string_view word : SplitWords(text)) {
    Vector2 pair;
    Vector3 triple;
    if (std::ranges::count(word, ',') == 2 && ParseText(word, triple)) {
      keys.push_back({triple.x, triple.y, triple.z});
    } else if (std::ranges::count(word, ',') == 1 && ParseText(word, pair)) {
      keys.push_back({pair.x, pair.y, 0});
    } else {
      return false;
    }
    // Times must strictly increase, or the slope division below could divide by zero.
    if (keys.size() > 1 && keys.back().time <= keys[keys.size() - 2].time) return false;
    hasSlope.push_back(std::ranges::count(word, ',') == 2);
  }
  if (keys.empty()) return false;
  // An inner key takes the slope between its two neighbors, an end key that to its only neighbor.
  // In "0,0 0.7,1.1 1,1" the middle slope is (1 - 0) / (1 - 0) = 1. A single key keeps slope 0.
  for (std::size_t i = 0; i < keys.size(); ++i) {
    const Curve::Key& before = keys[i > 0 ? i - 1 : 0];
    const Curve::Key& after = keys[std::min(i + 1, keys.size() - 1)];
    if (!hasSlope[i] && keys.size() > 1) {
      keys[i].slope = (after.value - before.value) / (after.time - before.time);
    }
  }
  // Assigned only here, so a failed parse leaves the caller's curve unchanged.
  value = Curve(std::move(keys));
  return true;
}

std::string PrintText(const Curve& value) {
  std::string text;
  for (const Curve::Key& key : value.GetKeys()) {
    // Always prints the slope, so that parsing takes it over instead of deriving another from the
    // neighbors.
    text += (text.empty() ? "" : " ") + PrintText(Vector3(key.time, key.value, key.slope));
  }
  return text;
}

}  // namespace racer::engine
