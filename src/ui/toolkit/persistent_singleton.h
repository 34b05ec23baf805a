#pragma once

#include "engine/base/singleton.h"
#include "engine/scene/scene.h"

namespace racer::ui {

// A service that needs the frame and lives as long as the process. It is there whenever it is asked
// for: the first scene may bring one with settings of its own, or else the first call makes it.
template <class T>
class PersistentSingleton : public engine::MonoSingleton<T> {
 public:
  static T& Instance() {
    if (const engine::Ref<T> present = engine::MonoSingleton<T>::Instance()) return *present;
    return engine::Scene::Instance().GetPersistentRoot().AddComponent<T>();
  }
};

}  // namespace racer::ui
