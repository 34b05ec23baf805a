#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/transform.h"

namespace racer::engine {

// Shows a mesh where its object stands, to the cameras that see the object's layer. Many renderers
// with the same mesh and materials are drawn at once.
class MeshRenderer : public Component {
 public:
  Ref<Mesh> mesh;
  // One for each part of the mesh. The last one serves the parts that are left; each one too many
  // draws the last part once more, over itself.
  std::vector<Ref<Material>> materials;
  bool castsShadow = true;

  // The material at that place as a copy that only this renderer wears; made on first use.
  Material& GetOwnMaterial(std::size_t index = 0);
  virtual Bounds GetBounds() const;  // in the world
  // What moves the vertices of that joint of the mesh.
  virtual const Matrix4& GetJointMatrix(std::size_t joint) const;

  // Asked once a frame: whether it has stood still for a while.
  bool CheckIsStill();

  // All that are active and enabled, in no order.
  static const std::vector<MeshRenderer*>& GetAll();

  ~MeshRenderer() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::vector<Ref<Material>> ownMaterials;
  std::size_t place = 0;           // in the list of all
  std::uint32_t askedVersion = 0;  // of the place
  int calmFrames = 0;

  BOOST_DESCRIBE_CLASS(MeshRenderer, (Component), (mesh, materials, castsShadow), (), ())
};

// Shows a mesh whose vertices follow bones, which are plain scene objects. The pose of the
// renderer's own object does not matter.
class SkinnedMeshRenderer : public MeshRenderer {
 public:
  std::vector<Ref<Transform>> bones;  // in the order of the mesh's joints

  // Takes the bones from below the model, by the names of the mesh's joints. Also moves a mesh to
  // another model with bones of the same names. False when one is missing; its vertices then follow
  // the model itself.
  bool BindBones(SceneObject& model);
  // The mesh as it stands now, rigid, in world space.
  MeshData BakePose() const;
  Bounds GetBounds() const override;
  const Matrix4& GetJointMatrix(std::size_t joint) const override;

 private:
  BOOST_DESCRIBE_CLASS(SkinnedMeshRenderer, (MeshRenderer), (bones), (), ())
};

// Draws a mesh in this frame only, without a scene object. A skinned one stands in its joints'
// space.
void DrawMesh(Mesh& mesh, const Matrix4& matrix, Material& material, int layer = 0);

}  // namespace racer::engine
