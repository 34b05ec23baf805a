#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {

// A process-wide service, created on first use and never destroyed. It must stay usable when the
// player logs out and in again.
template <class T>
class Singleton {
 public:
  static T& Instance() {
    static T* instance = new T();
    return *instance;
  }

 protected:
  Singleton() = default;
};

// A service that is a component in the scene. Instance returns the component that was created last.
// Check it with `if`, because it is null before the component is created and after it is destroyed.
template <class T>
class MonoSingleton : public Component {
 public:
  static Ref<T> Instance() { return instance; }
  // An override must call this method first.
  void OnCreated() override { instance = static_cast<T*>(this); }

 private:
  static inline Ref<T> instance;
};

}  // namespace racer::engine
