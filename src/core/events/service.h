#pragma once

#include <stdexcept>
#include <type_traits>

#include "engine/data/type_description.h"
#include "engine/scene/scene_object.h"

namespace racer::core {

template <class T>
class MonoBehaviourService;

// Holds the single instance of a service type. Get creates the instance if none is registered,
// except for assets: classes with a static Instance() that returns a pointer. If an asset is
// missing, Get throws.
template <class T>
class Service {
 public:
  static bool IsRegistered() { return _instance != nullptr; }
  static T* Get() {
    if (_instance) return _instance;
    if constexpr (std::is_base_of_v<MonoBehaviourService<T>, T>) {
      // The component registers itself while it is created.
      engine::SceneObject::Create(Name()).template AddComponent<T>();
    } else if constexpr (requires {
                           { T::Instance() } -> std::same_as<T*>;
                         }) {
      _instance = T::Instance();
      if (!_instance) {
        throw std::logic_error(fmt::format(
            "Service<{}>.Get() can be used only with exists / loaded asset of this type", Name()));
      }
    } else {
      Register(new T());
    }
    return _instance;
  }
  static void Register(T* instance) {
    if (_instance) {
      throw std::logic_error(
          fmt::format("Cant register \"{}\" as service - type already registered", Name()));
    }
    if (!instance) throw std::logic_error("Cant register null instance as service");
    _instance = instance;
  }
  static void Unregister(T* instance, bool force) {
    if (instance == _instance || force) _instance = nullptr;
  }

 private:
  static std::string Name() { return engine::detail::TypeName(typeid(T)); }
  static inline T* _instance = nullptr;
};

// Base class of scene components with a single instance. A second instance destroys itself on
// creation.
template <class T>
class MonoBehaviourService : public engine::Component {
 public:
  void OnCreated() final {
    if (Service<T>::IsRegistered()) {
      engine::Destroy(this);
      return;
    }
    Service<T>::Register(static_cast<T*>(this));
    OnCreateService();
  }
  void OnDestroyed() final {
    if (!Service<T>::IsRegistered() || Service<T>::Get() != this) return;
    OnDestroyService();
    Service<T>::Unregister(static_cast<T*>(this), false);
  }

 protected:
  virtual void OnCreateService() = 0;
  virtual void OnDestroyService() = 0;
};

}  // namespace racer::core
