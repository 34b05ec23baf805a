#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/transform.h"

namespace racer::engine {

// Shows a mesh at its object's position, to cameras that show its layer. Renderers with the same
// mesh and materials are drawn in one call.
class MeshRenderer : public Component {
 public:
  Ref<Mesh> mesh;
  // One material for each part of the mesh. If there are fewer materials than parts, the remaining
  // parts use the last material. Each additional material draws the last part once more, on top.
  std::vector<Ref<Material>> materials;
  bool castsShadow = true;

  // Returns a copy of the material that only this renderer uses. Created on first use.
  Material& GetOwnMaterial(std::size_t index = 0);
  virtual Bounds GetBounds() const;  // in the world
  // Returns the matrix that moves the vertices of that joint.
  virtual const Matrix4& GetJointMatrix(std::size_t joint) const;

  // Whether it has not moved for 30 frames. Call it once per frame.
  bool CheckIsStill();

  // Returns all active and enabled renderers, in no particular order.
  static const std::vector<MeshRenderer*>& GetAll();

  ~MeshRenderer() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::vector<Ref<Material>> ownMaterials;
  std::size_t place = 0;           // index in the list of all renderers
  std::uint32_t askedVersion = 0;  // version of the transform at the last CheckIsStill
  int calmFrames = 0;

  BOOST_DESCRIBE_CLASS(MeshRenderer, (Component), (mesh, materials, castsShadow), (), ())
};

// Shows a mesh whose vertices follow bones, which are ordinary scene objects. Its own object's
// position does not matter.
class SkinnedMeshRenderer : public MeshRenderer {
 public:
  std::vector<Ref<Transform>> bones;  // in the order of the mesh's joints

  // Finds the bones below `model` by the names of the mesh's joints. Call it again to move the mesh
  // to another model. Returns false if a bone is missing; the vertices of that joint then follow
  // the renderer's own object.
  bool BindBones(SceneObject& model);
  // Returns the current pose as a rigid mesh in world space.
  MeshData BakePose() const;
  Bounds GetBounds() const override;
  const Matrix4& GetJointMatrix(std::size_t joint) const override;

 private:
  BOOST_DESCRIBE_CLASS(SkinnedMeshRenderer, (MeshRenderer), (bones), (), ())
};

// Returns the bounds of everything that is visible of a model, in the world. They have no extent if
// nothing is.
Bounds MeasureModel(const SceneObject& model);

// Draws a mesh in this frame only, without a scene object. Ignores the bones of a skinned mesh.
void DrawMesh(Mesh& mesh, const Matrix4& matrix, Material& material, int layer = 0);

}  // namespace racer::engine
