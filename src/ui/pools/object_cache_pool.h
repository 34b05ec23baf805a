#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/scene/scene_object.h"
#include "ui/pools/lru_cache.h"

namespace racer::ui {

// Instances that were given back and wait, by the address of their template, to be lent again. The
// one that has waited longest goes first. Too many, and the oldest are destroyed.
class ObjectCachePool : public engine::Tracked {
 public:
  explicit ObjectCachePool(int capacity);

  // Nothing happens when it waits already.
  void Put(const std::string& address, engine::SceneObject& object);
  // Null when none is left.
  engine::SceneObject* Get(const std::string& address);
  // Destroys all that wait.
  void Clear() { lruCache.EvictAll(); }
  // So many of them; true when none is left.
  bool ClearByStep(int stepSize) { return lruCache.EvictAllByStep(stepSize); }
  // A smaller one counts from the next object on.
  void SetLruCapacity(int capacity) { lruCache.SetMaxSize(capacity); }
  int GetSize() const { return lruCache.GetSize(); }

 private:
  void LruEntryEvicted(const int& id, const engine::Ref<engine::SceneObject>& object);

  LruCache<int, engine::Ref<engine::SceneObject>> lruCache;
  // May still name instances that are gone.
  std::map<std::string, std::deque<int>> addressIdDict;
};

}  // namespace racer::ui
