#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {

// A process-wide service, created on first use and never destroyed. It must work across a logout
// and a new login.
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

// A service that is a component in the scene; the last one created is used. It is never created on
// demand and may be destroyed, so callers must test it.
template <class T>
class MonoSingleton : public Component {
 public:
  static Ref<T> Instance() { return instance; }
  // Classes that override this call it first.
  void OnCreated() override { instance = static_cast<T*>(this); }

 private:
  static inline Ref<T> instance;
};

}  // namespace racer::engine
