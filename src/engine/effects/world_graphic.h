#pragma once

#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

// Base of the flat things that stand in the world: sprites, texts, particles, trails. Solid things
// hide them; among each other they are drawn by their order, then from far to near, in a few calls.
class WorldGraphic : public Component {
 public:
  int order = 0;
  // Over the solid world and the interface too, as icons are that fly across panels.
  bool isOnTop = false;
  // Colour (above 1 too), greyscale, whiteness and blending come from it; none: plain.
  Ref<Material> material;
  // A copy that only this one wears; made on first use.
  Material& GetOwnMaterial();

  ~WorldGraphic() override;
  // Classes that override these call them first.
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  friend class WorldPainter;
  // The picture as this camera sees it, in the space of GetMeshMatrix.
  virtual void Draw(const Camera& camera, GraphicMesh& mesh) = 0;
  virtual Matrix4 GetMeshMatrix() const { return GetTransform().GetMatrix(); }

 private:
  Ref<Material> ownMaterial;

  BOOST_DESCRIBE_CLASS(WorldGraphic, (Component), (order, isOnTop, material), (), ())
};

}  // namespace racer::engine
