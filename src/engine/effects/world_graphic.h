#pragma once

#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

// Base of flat graphics in the world: sprites, texts, particles, trails. Solid objects hide them.
// They are drawn by their order, then from far to near, in a few draw calls.
class WorldGraphic : public Component {
 public:
  int order = 0;
  // Draws above the solid world and the interface, such as icons that fly across panels.
  bool isOnTop = false;
  // Provides color (which may exceed 1), grayscale, whiteness and blending. Optional.
  Ref<Material> material;
  // Returns a copy of the material that only this graphic uses. Created on first use.
  Material& GetOwnMaterial();

  ~WorldGraphic() override;
  // Classes that override these call them first.
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  friend class WorldPainter;
  // Draws what this camera sees, in the space of GetMeshMatrix.
  virtual void Draw(const Camera& camera, GraphicMesh& mesh) = 0;
  virtual Matrix4 GetMeshMatrix() const { return GetTransform().GetMatrix(); }

 private:
  Ref<Material> ownMaterial;

  BOOST_DESCRIBE_CLASS(WorldGraphic, (Component), (order, isOnTop, material), (), ())
};

}  // namespace racer::engine
