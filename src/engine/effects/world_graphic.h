#pragma once

#include "engine/render/camera.h"
#include "engine/render/material.h"
#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

// Base of flat graphics in the world: sprites, texts, particles, trails. Solid objects hide them.
// They are sorted by `order`, then from far to near, and drawn in a few draw calls.
class WorldGraphic : public Component {
 public:
  int order = 0;
  // Draws the graphic above solid objects and the interface, for instance icons that fly across
  // panels.
  bool isOnTop = false;
  // Provides color (which may exceed 1), grayscale, whiteness and blending. Optional.
  Ref<Material> material;
  // Returns a copy of the material that only this graphic uses. Created on first use.
  Material& GetOwnMaterial();

  ~WorldGraphic() override;
  // Overrides must call these methods first.
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  friend class WorldPainter;
  // Adds what this camera sees to the mesh, in the space of GetMeshMatrix.
  virtual void Draw(const Camera& camera, GraphicMesh& mesh) = 0;
  virtual Matrix4 GetMeshMatrix() const { return GetTransform().GetMatrix(); }

 private:
  Ref<Material> ownMaterial;

  BOOST_DESCRIBE_CLASS(WorldGraphic, (Component), (order, isOnTop, material), (), ())
};

}  // namespace racer::engine
