/*
 * Gives the drawing code a list of enabled renderers and, for each, its materials, world bounds
 * and joint matrices. A skinned renderer takes its matrices from the bones that BindBones found by
 * name, and its bounds and baked pose are computed from them on each call. Changing the look of
 * one renderer goes through GetOwnMaterial, which replaces a shared material by a private copy
 * that the renderer destroys at its end.
 */
#include "engine/render/mesh_renderer.h"

namespace racer::engine {

RACER_COMPONENT(MeshRenderer);
RACER_COMPONENT(SkinnedMeshRenderer);

namespace {

std::vector<MeshRenderer*>& Renderers() {
  static std::vector<MeshRenderer*> renderers;
  return renderers;
}

}  // namespace

const std::vector<MeshRenderer*>& MeshRenderer::GetAll() { return Renderers(); }

MeshRenderer::~MeshRenderer() {
  for (const auto& material : ownMaterials) Destroy(material);
}

void MeshRenderer::OnCreated() {
  // Gives a copied renderer its own materials, because it still refers to the original's.
  for (std::size_t i = 0; i < materials.size(); ++i) {
    // The copy has a different instance id than soleUser, so this call clones the material.
    if (materials[i] && materials[i]->soleUser) GetOwnMaterial(i);
  }
}

Material& MeshRenderer::GetOwnMaterial(std::size_t index) {
  if (index >= materials.size()) materials.resize(index + 1);
  Ref<Material>& material = materials[index];
  // Later calls return the same material, so changes to it add up.
  if (material && material->soleUser == GetInstanceId()) return *material;
  // Starts from the current look, or from a default surface if the slot was empty.
  material = &Material::Create(material ? *material : Surface());
  material->soleUser = GetInstanceId();
  ownMaterials.push_back(material);
  return *material;
}

void MeshRenderer::OnEnabled() {
  place = Renderers().size();
  Renderers().push_back(this);
}

void MeshRenderer::OnDisabled() {
  // The last renderer fills the gap, so leaving takes constant time but does not keep the list's
  // order. This also works if the last renderer is this one.
  Renderers()[place] = Renderers().back();
  Renderers()[place]->place = place;
  Renderers().pop_back();
}

// Counts calls, not time, so it should be called once per frame. After a call that sees a new
// transform version, the 30th call in a row without another change returns true.
bool MeshRenderer::CheckIsStill() {
  constexpr int Calm = 30;
  const std::uint32_t version = GetTransform().GetVersion();
  const bool hasMoved = std::exchange(askedVersion, version) != version;
  calmFrames = hasMoved ? 0 : std::min(calmFrames + 1, Calm);
  return calmFrames == Calm;
}

Bounds MeshRenderer::GetBounds() const {
  return mesh ? mesh->GetBounds().Transformed(GetTransform().GetMatrix())
              : Bounds{GetTransform().GetPosition()};
}

const Matrix4& MeshRenderer::GetJointMatrix(std::size_t) const {
  return GetTransform().GetMatrix();
}

const Matrix4& SkinnedMeshRenderer::GetJointMatrix(std::size_t joint) const {
  // Joints without a bone follow the renderer's own transform.
  const bool isBound = joint < bones.size() && bones[joint];
  return isBound ? bones[joint]->GetMatrix() : GetTransform().GetMatrix();
}

// Needs a mesh. Returns false if any bone is missing, but still binds the others.
bool SkinnedMeshRenderer::BindBones(SceneObject& model) {
  bones.clear();
  bool isComplete = true;
  for (const std::string& name : mesh->GetData().joints) {
    SceneObject* bone = model.GetName() == name ? &model : model.Find(name);
    isComplete = isComplete && bone;
    // A missing bone gets a null entry, which keeps the list aligned with the mesh's joint
    // indices.
    bones.emplace_back(bone ? &bone->GetTransform() : nullptr);
  }
  return isComplete;
}

Bounds SkinnedMeshRenderer::GetBounds() const {
  if (!mesh || !mesh->IsSkinned()) return MeshRenderer::GetBounds();
  Vector3 min(std::numeric_limits<float>::max()), max(std::numeric_limits<float>::lowest());
  const auto& parts = mesh->GetJointBounds();
  for (std::size_t joint = 0; joint < parts.size(); ++joint) {
    // Each joint's box is in that joint's space, so it must be moved to world space before the
    // boxes can be joined.
    const Bounds part = parts[joint].Transformed(GetJointMatrix(joint));
    min = glm::min(min, part.center - part.extent);
    max = glm::max(max, part.center + part.extent);
  }
  return Bounds::Around(min, max);
}

// The result is in world space and has no joint names, so a mesh made from it is rigid.
MeshData SkinnedMeshRenderer::BakePose() const {
  MeshData baked;
  if (!mesh) return baked;
  const MeshData& data = mesh->GetData();
  baked.vertices = data.vertices;
  baked.parts = data.parts;
  for (Vertex& vertex : baked.vertices) {
    const Matrix4& matrix = GetJointMatrix(static_cast<std::size_t>(vertex.joint));
    vertex.position = Vector3(matrix * Vector4(vertex.position, 1));
    vertex.normal = Normalize(glm::mat3(matrix) * vertex.normal);
    // The vertex no longer depends on a bone.
    vertex.joint = 0;
  }
  return baked;
}

Bounds MeasureModel(const SceneObject& model) {
  const auto renderers = model.GetComponentsInChildren<MeshRenderer>();
  // Without this, the untouched limits would produce a meaningless box.
  if (renderers.empty()) return {};
  Vector3 min(std::numeric_limits<float>::max()), max(std::numeric_limits<float>::lowest());
  for (const MeshRenderer* renderer : renderers) {
    const Bounds bounds = renderer->GetBounds();
    min = glm::min(min, bounds.center - bounds.extent);
    max = glm::max(max, bounds.center + bounds.extent);
  }
  return Bounds::Around(min, max);
}

}  // namespace racer::engine
