#pragma once

#include "engine/render/material.h"
#include "engine/ui/graphic_mesh.h"
#include "engine/ui/layout.h"

namespace racer::engine {

class Canvas;

// Base of all that a canvas draws: images, shapes, texts, particles of the interface. A subclass
// fills the mesh in Draw and calls Redraw when its picture changes; a moved or resized rectangle is
// noticed.
class Graphic : public Component, public SizeSource {
 public:
  const Color& GetColor() const { return color; }
  void SetColor(const Color& value);
  float GetAlpha() const { return color.a; }
  void SetAlpha(float value) { SetColor(color.WithAlpha(value)); }

  // Touches end here instead of reaching what lies below, also when it is invisible.
  bool catchesTouches = true;
  // Whether a point inside the rectangle counts as touched; local units, seen from the pivot.
  virtual bool IsHit(Vector2) const { return true; }

  // Colour (above 1 too), greyscale, whiteness and additive blending come from it; none: plain. A
  // change of the material shows on all that wear it.
  const Ref<Material>& GetMaterial() const { return material; }
  void SetMaterial(Ref<Material> value) { material = std::move(value); }
  // A copy that only this graphic wears; made on first use.
  Material& GetOwnMaterial();

  Canvas* GetCanvas() const;  // the nearest above; null outside of any

  WantedSize GetWantedSize(Axis) const override { return {}; }

  ~Graphic() override;
  // Classes that override these call them first.
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // The picture in local units, seen from the pivot; GetRect().GetLocalRect() is the whole area.
  // Quads carry their final colours: GetColor() is up to the subclass.
  virtual void Draw(GraphicMesh& mesh) = 0;
  void Redraw() { isStale = true; }
  // For a picture whose wanted size changes with it.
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
