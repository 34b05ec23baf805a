#include "engine/ui/graphic.h"

#include "engine/ui/canvas.h"

namespace racer::engine {

void Graphic::SetColor(const Color& value) {
  if (value == color) return;
  color = value;
  Redraw();
}

Material& Graphic::GetOwnMaterial() {
  if (material && material->wearer == GetInstanceId()) return *material;
  Destroy(ownMaterial);
  ownMaterial = &Material::Create(material ? *material : Surface());
  ownMaterial->wearer = GetInstanceId();
  material = ownMaterial;
  return *material;
}

Canvas* Graphic::GetCanvas() const {
  return IsActiveAndEnabled() ? GetComponentInParent<Canvas>() : nullptr;
}

Graphic::~Graphic() { Destroy(ownMaterial); }

void Graphic::OnCreated() {
  // A copy of a graphic still wears the original's own material.
  if (material && material->wearer) GetOwnMaterial();
}
void Graphic::OnEnabled() { RedrawAndLayout(); }
void Graphic::OnDisabled() { MarkLayout(GetRect()); }

}  // namespace racer::engine
