/*
 * Finds unused instances through two structures: a queue of ids for each address, and a cache from
 * id to object that decides what is evicted and destroyed.
 */
#include "ui/pools/object_cache_pool.h"

#include "engine/base/find_value.h"

namespace racer::ui {

ObjectCachePool::ObjectCachePool(int capacity) : lruCache(capacity) {
  lruCache.entryEvicted += engine::Bind<&ObjectCachePool::LruEntryEvicted>(this);
}

void ObjectCachePool::Put(const std::string& address, engine::SceneObject& object) {
  const int id = object.GetInstanceId();
  if (lruCache.ContainsKey(id)) return;
  addressIdDict[address].push_back(id);
  lruCache.Put(id, &object);
}

engine::SceneObject* ObjectCachePool::Get(const std::string& address) {
  auto* const found = engine::FindValue(addressIdDict, address);
  if (!found) return nullptr;
  std::deque<int>& ids = *found;
  while (!ids.empty()) {
    // Remove does not raise entryEvicted, so the object survives. Evicted ids stay queued and
    // yield null here: with ids 4 and 7, if 4 was evicted, it is dropped and 7 is returned.
    const engine::Ref<engine::SceneObject> object = lruCache.Remove(ids.front());
    ids.pop_front();
    if (object) return object.Get();
  }
  return nullptr;
}

void ObjectCachePool::LruEntryEvicted(const int&, const engine::Ref<engine::SceneObject>& object) {
  engine::Destroy(object);
}

}  // namespace racer::ui
