/*
 * Keeps a graphic's color and material and reports changes to the canvas and the layout. Enabling
 * or disabling a graphic changes what a canvas collects, whereas a new color only makes the
 * graphic draw its mesh again.
 */
#include "engine/ui/graphic.h"

#include "engine/ui/canvas.h"
#include "engine/ui/canvas_content.h"

namespace racer::engine {

void Graphic::SetColor(const Color& value) {
  if (value == color) return;
  color = value;
  Redraw();
}

Material& Graphic::GetOwnMaterial() {
  // The id tells this graphic's own copy from one that belongs to another graphic.
  if (material && material->soleUser == GetInstanceId()) return *material;
  // This is an earlier copy that SetMaterial has replaced, or null.
  Destroy(ownMaterial);
  ownMaterial = &Material::Create(material ? *material : Surface());
  ownMaterial->soleUser = GetInstanceId();
  material = ownMaterial;
  return *material;
}

Canvas* Graphic::GetCanvas() const { return GetComponentInParent<Canvas>(); }

Graphic::~Graphic() { Destroy(ownMaterial); }

void Graphic::OnCreated() {
  // Gives a copied graphic its own material, because it still refers to the original's.
  if (material && material->soleUser) GetOwnMaterial();
}
void Graphic::OnEnabled() {
  CanvasContent::MarkStructureChanged();
  RedrawAndLayout();
}

void Graphic::OnDisabled() {
  CanvasContent::MarkStructureChanged();
  MarkLayout(GetRect());
}

}  // namespace racer::engine
