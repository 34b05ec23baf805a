#pragma once

#include "engine/base/singleton.h"
#include "engine/scene/scene.h"

namespace racer::ui {

// A service that is updated every frame and lives as long as the process. The first scene may
// contain the service, with custom settings. If not, the first call of Instance() creates it.
template <class T>
class PersistentSingleton : public engine::MonoSingleton<T> {
 public:
  static T& Instance() {
    if (const engine::Ref<T> present = engine::MonoSingleton<T>::Instance()) return *present;
    return engine::Scene::Instance().GetPersistentRoot().AddComponent<T>();
  }
};

}  // namespace racer::ui
