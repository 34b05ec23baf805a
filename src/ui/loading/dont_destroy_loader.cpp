#include "ui/loading/dont_destroy_loader.h"

#include "engine/scene/copy.h"
#include "engine/scene/scene.h"

namespace racer::ui {

RACER_COMPONENT(DontDestroyLoader);

void DontDestroyLoader::OnCreated() {
  static engine::Ref<engine::SceneObject> loaded;
  if (loaded) return;
  loaded =
      &engine::SceneObject::Create("DontDestroy", &engine::Scene::Instance().GetPersistentRoot());
  for (const engine::Ref<engine::SceneObject>& source : templates) {
    if (source) engine::Instantiate(*source, loaded.Get());
  }
}

}  // namespace racer::ui
