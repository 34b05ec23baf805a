#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/scene/scene_object.h"
#include "ui/pools/lru_cache.h"

namespace racer::ui {

// Keeps unused instances, by the address of their template. The instance that has been unused
// longest is reused first. If there are too many, the oldest are destroyed.
class ObjectCachePool : public engine::Tracked {
 public:
  explicit ObjectCachePool(int capacity);

  // Does nothing if the object is already in the pool.
  void Put(const std::string& address, engine::SceneObject& object);
  // Returns null if none is left.
  engine::SceneObject* Get(const std::string& address);
  // Destroys all objects in the pool.
  void Clear() { lruCache.EvictAll(); }
  // Destroys stepSize objects. Returns true when the pool is empty.
  bool ClearByStep(int stepSize) { return lruCache.EvictAllByStep(stepSize); }
  // A smaller capacity takes effect with the next object.
  void SetLruCapacity(int capacity) { lruCache.SetMaxSize(capacity); }
  int GetSize() const { return lruCache.GetSize(); }

 private:
  void LruEntryEvicted(const int& id, const engine::Ref<engine::SceneObject>& object);

  LruCache<int, engine::Ref<engine::SceneObject>> lruCache;
  // May contain ids of instances that no longer exist.
  std::map<std::string, std::deque<int>> addressIdDict;
};

}  // namespace racer::ui
