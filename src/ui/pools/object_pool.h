#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "core/kits/dizoz_ivi.h"
#include "engine/base/log.h"
#include "engine/scene/copy.h"

namespace racer::ui {

// How a pool hides what it does not need: the object sleeps, or it only cannot be seen and touched,
// which spares large ones the waking.
enum class PoolBehaviour { Inactive = 0, CanvasGroup = 1 };

// Objects made from one template that come and go in any order: the rows of a recycled list, the
// effects of a race. The static half keeps such pools by name for the whole process.
template <class T>
class ObjectPool {
 public:
  // Parked objects wait hidden below the container, or where they were.
  explicit ObjectPool(engine::Ref<const T> objectPrefab = {},
                      engine::Ref<engine::SceneObject> container = {},
                      PoolBehaviour poolBehaviour = PoolBehaviour::Inactive, int initialSize = 0)
      : objectPrefab(std::move(objectPrefab)),
        container(std::move(container)),
        poolBehaviour(poolBehaviour) {
    for (int i = 0; i < initialSize; ++i) Park(Make(nullptr));
  }

  // The one that was returned last, or a new one; null without a template. `instantiated` tells
  // whether it is new.
  T* GetObject(engine::SceneObject* parent = nullptr, bool* instantiated = nullptr) {
    engine::Ref<T> object;
    while (!object && !parked.empty()) {
      object = std::move(parked.back());
      parked.pop_back();
    }
    if (instantiated) *instantiated = !object;
    if (!object && objectPrefab) object = &Make(parent);
    if (!object) return nullptr;
    if (parent) object->GetObject().SetParent(parent, false);
    SetShown(object->GetObject(), true);
    return object.Get();
  }
  void ReturnObjectToPool(T& object) {
    if (std::ranges::find(poolObjects, &object) != poolObjects.end()) return Park(object);
    engine::LogWarning(
        fmt::format("[ObjectPool] ReturnToPool: The gameObject {} does not belong to any pool.",
                    object.GetObject().GetName()));
  }
  // All that are out, wherever they are.
  void ReturnAllObjectsToPool() {
    for (const engine::Ref<T>& object : poolObjects) {
      if (object) Park(*object);
    }
  }
  // A template that stands in the list that it fills is no part of it.
  void HidePattern(const engine::SceneObject& list) const {
    if (!objectPrefab || objectPrefab->GetObject().GetParent() != &list) return;
    objectPrefab->GetObject().SetActive(false);
  }
  // Destroys all that wait.
  void Clear() {
    for (const engine::Ref<T>& object : std::exchange(parked, {})) {
      if (object) engine::Destroy(&object->GetObject());
    }
  }

  // A name keeps its first template.
  static void AddObjectPrefab(const std::string& name, engine::Ref<const T> prefab) {
    ObjectPool& pool = Pools()[name];
    if (!pool.objectPrefab) pool.objectPrefab = std::move(prefab);
  }
  static bool HasObjectPrefab(const std::string& name) {
    return Pools().contains(name) && Pools()[name].objectPrefab;
  }
  static T* PopObject(const std::string& name, engine::SceneObject* parent = nullptr) {
    return Pools()[name].GetObject(parent);
  }
  static void PushObject(const std::string& name, T* object) {
    if (object && object->IsAlive()) Pools()[name].Park(*object);
  }
  // Destroys what waits under the name; with isThorough its template is forgotten, too.
  static void ClearByName(const std::string& name, bool isThorough = false) {
    Pools()[name].Clear();
    if (isThorough) Pools().erase(name);
  }

 private:
  T& Make(engine::SceneObject* parent) {
    T& made = engine::Instantiate(*objectPrefab, parent);
    std::erase_if(poolObjects, [](const engine::Ref<T>& object) { return !object; });
    poolObjects.push_back(&made);
    return made;
  }
  void Park(T& object) {
    if (std::ranges::find(parked, &object) != parked.end()) return;
    SetShown(object.GetObject(), false);
    if (container) object.GetObject().SetParent(container.Get(), false);
    parked.push_back(&object);
  }
  void SetShown(engine::SceneObject& object, bool isShown) {
    const bool staysAwake = poolBehaviour == PoolBehaviour::CanvasGroup;
    if (staysAwake) {
      auto& group = object.GetOrAddComponent<engine::CanvasGroup>();
      core::DizozIvi::SetCanvasGroupActive(group, isShown);
      group.isInteractable = isShown;
    }
    object.SetActive(isShown || staysAwake);
  }
  static std::map<std::string, ObjectPool>& Pools() {
    static std::map<std::string, ObjectPool> pools;
    return pools;
  }

  engine::Ref<const T> objectPrefab;
  engine::Ref<engine::SceneObject> container;
  PoolBehaviour poolBehaviour;
  std::vector<engine::Ref<T>> poolObjects, parked;  // all that were made; those that wait
};

}  // namespace racer::ui
