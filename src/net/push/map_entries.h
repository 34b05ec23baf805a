#pragma once

#include <type_traits>

#include "engine/base/ordered_map.h"

namespace racer::net {

// Some messages declare a map as a list of key/value entries. Returns these entries by key, in
// order of arrival. If a key is repeated, returns only its last entry, at the position of the
// first.
//
//   for (const auto& [itemId, entry] : UniqueEntries(resp.item())) Add(itemId, entry->value());
template <class Entries>
auto UniqueEntries(const Entries& entries) {
  using Entry = typename Entries::value_type;
  using Key = std::remove_cvref_t<decltype(std::declval<const Entry&>().key())>;
  engine::OrderedMap<Key, const Entry*> unique;
  for (const Entry& entry : entries) unique[entry.key()] = &entry;
  return unique;
}

}  // namespace racer::net
