#pragma once

#include "engine/render/material.h"
#include "engine/ui/graphic_mesh.h"
#include "engine/ui/layout.h"

namespace racer::engine {

class Canvas;

// Base class of everything that a canvas draws: images, shapes, texts, interface particles. A
// subclass fills the mesh in Draw and calls Redraw when its look changes. Changes of the rectangle
// are detected automatically.
class Graphic : public Component, public SizeSource {
 public:
  const Color& GetColor() const { return color; }
  void SetColor(const Color& value);
  float GetAlpha() const { return color.a; }
  void SetAlpha(float value) { SetColor(color.WithAlpha(value)); }

  // Whether the graphic receives touches, so that they do not reach elements below it. Applies even
  // while it is invisible.
  bool catchesTouches = true;
  // Whether a point inside the rectangle counts as touched; in local units, relative to the pivot.
  virtual bool IsHit(Vector2) const { return true; }

  // Adds color (also above 1), greyscale, whiteness and additive blending; may be null. Changing it
  // affects everything that uses it.
  const Ref<Material>& GetMaterial() const { return material; }
  void SetMaterial(Ref<Material> value) { material = std::move(value); }
  // Returns a copy of the material that only this graphic uses. Created on first use.
  Material& GetOwnMaterial();

  Canvas* GetCanvas() const;  // the nearest canvas above, or null

  WantedSize GetWantedSize(Axis) const override { return {}; }

  ~Graphic() override;
  // Subclasses that override these functions must call them first.
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // Fills the mesh in local units, relative to the pivot. GetRect().GetLocalRect() is the whole
  // area. Quads need their final colors, so the subclass applies GetColor().
  virtual void Draw(GraphicMesh& mesh) = 0;
  void Redraw() { isStale = true; }
  // Call it after changes that also affect the preferred size.
  void RedrawAndLayout() {
    isStale = true;
    MarkLayout(GetRect());
  }

 private:
  friend class CanvasContent;

  Color color;
  Ref<Material> material, ownMaterial;
  bool isStale = true;
  Rect drawnArea;
  GraphicMesh mesh;

  BOOST_DESCRIBE_CLASS(Graphic, (Component), (catchesTouches), (), (color, material))
};

}  // namespace racer::engine
