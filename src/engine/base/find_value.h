#pragma once

namespace racer::engine {

// Returns the value of the key, or null if the map does not have the key.
template <class Map, class Key>
auto* FindValue(Map& map, const Key& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : &found->second;
}

// Returns a copy of the value of the key, or `otherwise` if the map does not have the key.
template <class Map, class Key>
typename Map::mapped_type GetValue(const Map& map, const Key& key,
                                   typename Map::mapped_type otherwise = {}) {
  const auto found = map.find(key);
  return found == map.end() ? otherwise : found->second;
}

}  // namespace racer::engine
