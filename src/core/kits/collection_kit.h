#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "engine/math/random.h"

namespace racer::core {

// Access to lists by indices that may be out of range, and random selection.
class CollectionKit {
 public:
  template <class List>
  using Value = typename List::value_type;

  template <class List>
  static bool IsSafeRange(const List& list, int index) {
    return index >= 0 && index < static_cast<int>(list.size());
  }
  // Clamps the index to the list. Returns a default value if the list is empty.
  template <class List>
  static Value<List> GetElementSafe(const List& list, int index) {
    if (list.empty()) return {};
    return list[std::clamp(index, 0, static_cast<int>(list.size()) - 1)];
  }
  // Returns a default value if the index is out of range.
  template <class List>
  static Value<List> GetElementByIndex(const List& list, int index) {
    return IsSafeRange(list, index) ? list[index] : Value<List>{};
  }

  // Returns a random element, or a default value if the list is empty.
  template <class List>
  static Value<List> GetRandomValue(const List& list) {
    return GetElementByIndex(list,
                             engine::Random::Shared().Range(0, static_cast<int>(list.size())));
  }
  // Returns a random element that meets the condition, or a default value.
  template <class List, class Condition>
  static Value<List> GetRandomValue(const List& list, Condition cond) {
    std::vector<int> met;
    for (int i = 0; i < static_cast<int>(list.size()); ++i) {
      if (cond(list[i])) met.push_back(i);
    }
    return met.empty() ? Value<List>{} : list[GetRandomValue(met)];
  }
  // Returns numRequired random elements, or all if there are fewer, in reverse order of the list.
  template <class List>
  static std::vector<Value<List>> GetRandomValues(const List& list, int numRequired) {
    std::vector<Value<List>> chosen;
    for (int left = static_cast<int>(list.size()); left > 0 && numRequired > 0; --left) {
      if (engine::Random::Shared().Range(0, left) >= numRequired) continue;
      chosen.push_back(list[left - 1]);
      --numRequired;
    }
    return chosen;
  }
  // The same seed gives the same order.
  template <class List>
  static void Shuffle(List& list, std::optional<std::uint64_t> seed = {}) {
    engine::Random random = seed ? engine::Random(*seed) : engine::Random();
    for (int n = static_cast<int>(list.size()); n > 1; --n) {
      std::swap(list[random.Range(0, n)], list[n - 1]);
    }
  }

  // Return the first element for which the handler returns the greatest or the least value. Throw
  // std::out_of_range if the list is empty.
  template <class List, class SelectHandler>
  static Value<List> Max(const List& list, SelectHandler handler) {
    return list.at(std::ranges::max_element(list, {}, handler) - list.begin());
  }
  template <class List, class SelectHandler>
  static Value<List> Min(const List& list, SelectHandler handler) {
    return list.at(std::ranges::min_element(list, {}, handler) - list.begin());
  }

  // Copies the list and the objects that it points to. An ordinary copy would share the objects.
  template <class T>
  static std::vector<std::shared_ptr<T>> DeepClone(const std::vector<std::shared_ptr<T>>& list) {
    std::vector<std::shared_ptr<T>> clones;
    for (const auto& held : list) clones.push_back(held ? std::make_shared<T>(*held) : nullptr);
    return clones;
  }
  // Appends the value unless it is null or a Ref to a destroyed object.
  template <class List>
  static void AddNoNull(List& list, Value<List> value) {
    if (value) list.push_back(std::move(value));
  }
  template <class List>
  static void AddNoContains(List& list, const Value<List>& t) {
    if (std::ranges::find(list, t) == list.end()) list.push_back(t);
  }
};

}  // namespace racer::core
