#pragma once

#include <algorithm>

namespace racer::server {

// Returns the key's entry in a list of entries that represents a map, or null if it is missing.
template <class Entries, class Key>
const auto* FindEntry(const Entries& entries, const Key& key) {
  const auto found =
      std::ranges::find_if(entries, [&](const auto& entry) { return entry.key() == key; });
  return found == entries.end() ? nullptr : &*found;
}

// Returns the key's entry, and adds it if it is missing.
template <class Entries, class Key>
auto& GetEntry(Entries& entries, const Key& key) {
  for (auto& entry : entries) {
    if (entry.key() == key) return entry;
  }
  auto& entry = *entries.Add();
  entry.set_key(key);
  return entry;
}

template <class Entries, class Key>
void EraseEntry(Entries& entries, const Key& key) {
  entries.erase(std::remove_if(entries.begin(), entries.end(),
                               [&](const auto& entry) { return entry.key() == key; }),
                entries.end());
}

}  // namespace racer::server
