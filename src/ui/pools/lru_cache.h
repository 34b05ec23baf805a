#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/base/delegate.h"
#include "engine/base/ordered_map.h"

namespace racer::ui {

// A cache that evicts the least recently used entries beyond a total size. entryEvicted is raised
// for each of them. Empty values (null, false) are never stored.
template <class K, class V>
class LruCache {
 public:
  explicit LruCache(int maxSize) : maxSize(maxSize) {}
  virtual ~LruCache() = default;

  engine::Event<const K&, const V&> entryEvicted;

  // Returns the value, which counts as a use. A missing value is created by Create.
  V Get(const K& key) {
    if (const auto found = map.find(key); found != map.end()) {
      ++hitCount;
      return found->second;
    }
    ++missCount;
    ++createCount;
    V value = Create(key);
    Store(key, value);
    TrimToSize(maxSize);
    return value;
  }
  // Returns the value that it replaces.
  V Put(const K& key, V value) {
    ++putCount;
    V previous = Take(key);
    Store(key, std::move(value));
    TrimToSize(maxSize);
    return previous;
  }
  // Removes the value without raising entryEvicted.
  V Remove(const K& key) {
    V value = Take(key);
    ++(value ? hitCount : missCount);
    return value;
  }
  void EvictAll() { TrimToSize(-1); }
  // Evicts a part per call, to avoid a long frame. Returns true when the cache is empty.
  bool EvictAllByStep(int stepSize) {
    TrimToSize(std::max(size - stepSize, 0));
    return size <= 0;
  }
  // A smaller limit takes effect with the next new entry.
  void SetMaxSize(int value) { maxSize = value; }

  int GetSize() const { return size; }
  // These do not count as a use.
  bool ContainsKey(const K& key) const { return map.contains(key); }
  bool ContainsValue(const V& value) const {
    return std::ranges::any_of(map, [&](const auto& entry) { return entry.second == value; });
  }
  engine::OrderedMap<K, V> Snapshot() const { return map; }  // the least recently used first
  int GetHitCount() const { return hitCount; }
  int GetMissCount() const { return missCount; }
  int GetPutCount() const { return putCount; }
  // How often Create was called, even if it returned an empty value.
  int GetCreateCount() const { return createCount; }
  int GetEvictionCount() const { return evictionCount; }
  // For logs.
  std::string ToString() const {
    const int accesses = hitCount + missCount;
    return fmt::format("LruCache[maxSize={},hits={},misses={},hitRate={}]", maxSize, hitCount,
                       missCount, accesses ? hitCount * 100 / accesses : 0);
  }

 protected:
  virtual V Create(const K&) { return V(); }
  virtual int SizeOf(const K&, const V&) const { return 1; }

 private:
  int SafeSizeOf(const K& key, const V& value) const {
    const int result = SizeOf(key, value);
    if (result < 0) throw std::logic_error("a cache entry has a negative size");
    return result;
  }
  V Take(const K& key) {
    const auto found = map.find(key);
    if (found == map.end()) return V();
    V value = std::move(found->second);
    map.erase(found);
    size -= SafeSizeOf(key, value);
    return value;
  }
  void Store(const K& key, V value) {
    if (!value) return;
    size += SafeSizeOf(key, value);
    map[key] = std::move(value);
  }
  void TrimToSize(int limit) {
    while (size > limit && !map.empty()) {
      const K key = map.begin()->first;
      const V value = Take(key);
      ++evictionCount;
      entryEvicted(key, value);
    }
  }

  engine::OrderedMap<K, V> map{engine::MapOrder::LastUse};
  int size = 0, maxSize;
  int hitCount = 0, missCount = 0, putCount = 0, createCount = 0, evictionCount = 0;
};

}  // namespace racer::ui
