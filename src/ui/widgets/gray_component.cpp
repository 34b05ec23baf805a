/*
 * Swaps the material of each graphic for a gray one and back, and for texts also the face and
 * color.
 */
#include "ui/widgets/gray_component.h"

#include "engine/data/assets.h"
#include "engine/text/text.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(GrayComponent);

void GrayComponent::OnCreated() {
  // Records the looks once, on creation, so that graying twice cannot replace them with gray ones.
  // Graphics added to the object later are not affected.
  for (Graphic* graphic : GetObject().GetComponents<Graphic>()) {
    const auto* text = dynamic_cast<const Text*>(graphic);
    originals.push_back({graphic, graphic->GetMaterial(), text ? text->GetFace() : std::string(),
                         graphic->GetColor()});
  }
}

void GrayComponent::SetGray(SceneObject& object, bool isGray) {
  object.GetOrAddComponent<GrayComponent>().SetGray(isGray);
}

void GrayComponent::SetGray(bool isGray) {
  for (const Look& look : originals) {
    if (!look.graphic) continue;
    look.graphic->SetMaterial(isGray ? FindAsset<Material>("GrayScale") : look.material.Get());
    if (auto* text = dynamic_cast<Text*>(look.graphic.Get())) {
      text->SetFace(isGray ? "scene" : look.face);
      text->SetColor(isGray ? Color{} : look.color);
    }
  }
}

}  // namespace racer::ui
