#include "ui/widgets/gray_component.h"

#include "engine/data/assets.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(GrayComponent);

void GrayComponent::OnCreated() {
  for (Graphic* graphic : GetObject().GetComponents<Graphic>()) {
    originals.push_back({graphic, graphic->GetMaterial()});
  }
}

void GrayComponent::SetGray(SceneObject& object, bool isGray) {
  object.GetOrAddComponent<GrayComponent>().SetGray(isGray);
}

void GrayComponent::SetGray(bool isGray) {
  for (const Look& look : originals) {
    if (!look.graphic) continue;
    look.graphic->SetMaterial(isGray ? FindAsset<Material>("GrayScale") : look.material.Get());
  }
}

}  // namespace racer::ui
