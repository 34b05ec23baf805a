#include "ui/loading/loading_base.h"

#include "engine/scene/transform.h"

namespace racer::ui {

RACER_COMPONENT(LoadingBase);

void LoadingBase::RetPos(engine::Vector3 pos, engine::Vector3 rotation,
                         engine::SceneObject* parent) {
  GetObject().SetParent(parent);
  GetTransform().SetLocalPosition(pos);
  GetTransform().SetLocalEuler(rotation);
}

void LoadingBase::Recycle() {
  if (std::exchange(Activated, false)) onRecycle(*this);
}

}  // namespace racer::ui
