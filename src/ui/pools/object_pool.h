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

// How a pool hides unused objects: it deactivates them, or only makes them invisible and
// untouchable. Invisible objects stay active, which saves the cost of reactivating large objects.
enum class PoolBehaviour { Inactive = 0, CanvasGroup = 1 };

// Reuses objects of one template that come and go in any order, such as the rows of a scrolling
// list or the effects of a race. The static functions manage process-wide pools by name.
template <class T>
class ObjectPool {
 public:
  // Unused objects are moved below the container. Without a container, they stay where they were.
  explicit ObjectPool(engine::Ref<const T> objectPrefab = {},
                      engine::Ref<engine::SceneObject> container = {},
                      PoolBehaviour poolBehaviour = PoolBehaviour::Inactive, int initialSize = 0)
      : objectPrefab(std::move(objectPrefab)),
        container(std::move(container)),
        poolBehaviour(poolBehaviour) {
    for (int i = 0; i < initialSize; ++i) Park(Make(nullptr));
  }

  // Reuses the object that was returned to the pool last. If there is none, creates a new object,
  // or returns null if there is no template. `instantiated` receives whether it is new.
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
  // Returns all objects in use to the pool.
  void ReturnAllObjectsToPool() {
    for (const engine::Ref<T>& object : poolObjects) {
      if (object) Park(*object);
    }
  }
  // Hides the template if it is itself in the list that it fills.
  void HideTemplate(const engine::SceneObject& list) const {
    if (!objectPrefab || objectPrefab->GetObject().GetParent() != &list) return;
    objectPrefab->GetObject().SetActive(false);
  }
  // Destroys all unused objects.
  void Clear() {
    for (const engine::Ref<T>& object : std::exchange(parked, {})) {
      if (object) engine::Destroy(&object->GetObject());
    }
  }

  // Sets the template for the name, unless the name already has one.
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
  // Destroys the unused objects of that name and, with isThorough, forgets their template.
  static void ClearByName(const std::string& name, bool isThorough = false) {
    Pools()[name].Clear();
    if (isThorough) Pools().erase(name);
  }
  // Does this for all names.
  static void ClearAll(bool isThorough = false) {
    for (auto& [name, pool] : Pools()) pool.Clear();
    if (isThorough) Pools().clear();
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
  std::vector<engine::Ref<T>> poolObjects, parked;  // all objects, and the unused ones
};

}  // namespace racer::ui
