#pragma once

#include <type_traits>

#include "engine/base/ordered_map.h"

namespace racer::net {

// The entries of a message's map that is declared as a list of them, by key and in the order of
// their arrival. Of a repeated key the last entry counts, in the place of the first.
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
