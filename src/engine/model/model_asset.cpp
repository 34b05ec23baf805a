/*
 * Turns a prop's JSON file into the meshes, materials, points and animations that its copies
 * share. FindModel gives the index entry, ModelLoader::Load reads the file that it names, and Fill
 * builds the asset. Nodes come first, since parents, parts and animations refer to them. Meshes
 * are made through MakeLook, which needs the materials to exist. An unknown name or a failed load
 * gives null instead of a half-filled asset.
 */
#include "engine/model/model_asset.h"

#include "engine/base/failure.h"
#include "engine/base/find_value.h"
#include "engine/data/assets.h"
#include "engine/data/authored.h"
#include "engine/data/read_asset.h"
#include "engine/model/model_file.h"

namespace racer::engine {

const std::vector<ModelEntry>& GetModels() {
  static Authored<std::vector<ModelEntry>> models(+[] {
    std::vector<ModelEntry> read;
    ReadAsset("art/props/index.json", read);
    return read;
  });
  return models.Get();
}

const ModelEntry* FindModel(std::string_view name) {
  // Keys and pointers refer into the list of GetModels, so they are valid only as long as that
  // list stays as it is. Of entries with the same name, the first one counts.
  static Authored<std::unordered_map<std::string_view, const ModelEntry*>> index(+[] {
    std::unordered_map<std::string_view, const ModelEntry*> entries;
    for (const ModelEntry& entry : GetModels()) entries.emplace(entry.name, &entry);
    return entries;
  });
  return GetValue(index.Get(), name);
}

void ModelAsset::Look::ShowOn(SceneObject& object) const {
  if (!mesh) return;
  auto& renderer = object.GetOrAddComponent<MeshRenderer>();
  renderer.mesh = mesh;
  renderer.materials = materials;
}

ModelAsset::~ModelAsset() {
  for (const Node& node : nodes) {
    if (node.look.mesh) Destroy(node.look.mesh->coarse);
    Destroy(node.look.mesh);
  }
  Destroy(whole.mesh);
  Destroy(animations);
  Destroy(material);
  Destroy(transparentMaterial);
}

// Builds a ModelAsset from its file.
class ModelLoader {
 public:
  static ModelAsset* Load(std::string_view name) {
    const ModelEntry* entry = FindModel(name);
    ModelFile file;
    const std::string path = entry ? "art/props/" + entry->file : "";
    if (!entry || !ReadAsset(path, file)) return nullptr;
    auto asset = std::make_unique<ModelAsset>();
    const bool isRead = Guard("model", [&] {
      RunWithAssetErrors(path, [&] { ModelLoader(file, *asset, entry->isFine).Fill(); });
    });
    return isRead ? asset.release() : nullptr;
  }

 private:
  ModelLoader(const ModelFile& file, ModelAsset& asset, bool isFine)
      : file(file), asset(asset), isFine(isFine) {}

  void Fill() {
    asset.material = &Material::Create();
    asset.transparentMaterial = &Material::Create({.blend = Blend::Alpha});
    for (const ModelFile::Node& node : file.nodes) {
      // FindNode sees only the nodes added so far, so a parent has to precede its children in the
      // file. GetWhole and Model::MakeContent rely on this order.
      const int parent = node.parent.empty() ? -1 : FindNode(node.parent);
      asset.nodes.push_back({node.name, parent, {node.pos, FromEuler(node.rot), node.scale}, {}});
    }
    // Nodes that look the same, such as the legs of a cow, share a mesh and are drawn in one call.
    const std::vector<MeshData> meshes = MakeMeshes(isFine);
    for (std::size_t i = 0; i < meshes.size(); ++i) {
      // The search ends at i at the latest. If nodes 2 and 4 are equal, i = 4 finds 2 and copies
      // its look; i = 2 finds itself and makes a new one.
      const auto first =
          static_cast<std::size_t>(std::ranges::find(meshes, meshes[i]) - meshes.begin());
      asset.nodes[i].look = first < i ? asset.nodes[first].look : asset.MakeLook(meshes[i]);
    }
    if (isFine) AddCoarseMeshes();
    for (const auto& [name, point] : file.points) {
      asset.points.push_back({name, point.pos, FromEuler(point.rot)});
    }
    if (!file.animations.empty()) LoadAnimations();
  }

  int FindNode(const std::string& name) const {
    const auto found = std::ranges::find_if(
        asset.nodes, [&](const ModelAsset::Node& node) { return node.name == name; });
    if (found == asset.nodes.end()) throw UnknownName("there is no node", name);
    return static_cast<int>(found - asset.nodes.begin());
  }

  // Returns the mesh of each node.
  std::vector<MeshData> MakeMeshes(bool areFine) const {
    std::vector<MeshData> meshes(file.nodes.size());
    for (const ModelFile::Part& part : file.parts) {
      AddPart(part, areFine, meshes[FindNode(part.node)]);
    }
    for (MeshData& mesh : meshes) ReverseTriangles(mesh);
    return meshes;
  }

  void AddCoarseMeshes() const {
    std::vector<MeshData> coarse = MakeMeshes(false);
    for (std::size_t i = 0; i < coarse.size(); ++i) {
      const auto& mesh = asset.nodes[i].look.mesh;
      // Nodes can share a mesh, and the first of them has then already supplied the coarse one.
      if (mesh && !mesh->coarse) mesh->coarse = asset.MakeLook(std::move(coarse[i])).mesh;
    }
    for (const ModelFile::Part& part : file.parts) {
      const auto& mesh = asset.nodes[FindNode(part.node)].look.mesh;
      if (mesh) mesh->coarseError = std::max(mesh->coarseError, GetCoarseError(part));
    }
  }

  // Shapes with few steps are meant to have corners, such as gems.
  static bool IsRound(const ModelFile::Part& part) {
    return part.shape == ShapeKind::sphere || part.seg >= 12;
  }

  // Returns how far the coarse surface is from the round one that it stands for. On balls, the
  // middle of a triangle is about 2.5 times as far away as that of an edge.
  static float GetCoarseError(const ModelFile::Part& part) {
    // Parts with corners have the same steps in both versions, so they add no error. A seg of 0
    // would divide by zero below.
    if (!IsRound(part) || part.seg == 0) return 0;
    const bool isBall = part.shape == ShapeKind::sphere || part.shape == ShapeKind::capsule;
    const float radius = std::max(part.size.x, part.size.z) / 2;
    // An edge is farthest from the circle at its middle, by radius * (1 - cos(Pi / seg)). A ball
    // of size 2 with 12 steps gives 1 * 2.5 * 0.034, about 0.085.
    return radius * (isBall ? 2.5f : 1) * (1 - std::cos(Pi / static_cast<float>(part.seg)));
  }

  void AddPart(const ModelFile::Part& part, bool areFine, MeshData& to) const {
    // With a seg of 12, a round part gets 24 steps in the fine mesh and 12 in the coarse one. A
    // part with a seg of 6 that is no sphere gets 6 in both.
    const int steps = areFine && IsRound(part) ? 2 * part.seg : part.seg;
    const ShapeMesh shape =
        MakeShape({part.shape, part.size, part.round, part.top, part.tube, steps});
    const Quaternion turn = FromEuler(part.rot);
    const auto* const paint = FindValue(file.palette, part.color);
    if (!paint) throw UnknownName("there is no color", part.color);
    const Color color = paint->WithAlpha(part.alpha);
    const auto first = static_cast<std::uint32_t>(to.vertices.size());
    for (std::size_t i = 0; i < shape.positions.size(); ++i) {
      to.vertices.push_back({.position = part.pos + turn * shape.positions[i],
                             .normal = turn * shape.normals[i],
                             .color = color,
                             .glow = part.glow});
    }
    to.parts.resize(2);  // opaque parts, then transparent ones
    // The comparison is the index: an alpha of 1 selects list 0, an alpha of 0.5 list 1.
    auto& corners = to.parts[part.alpha < 1];
    for (const std::uint32_t corner : shape.corners) corners.push_back(first + corner);
  }

  // Draws the last triangles first. In the files, details come after the surfaces that they cover;
  // if the details are drawn first, the GPU does not shade the covered pixels.
  static void ReverseTriangles(MeshData& mesh) {
    if (mesh.parts.empty()) return;
    // Transparent triangles keep their order, since blending depends on it.
    auto& corners = mesh.parts[0];
    std::ranges::reverse(corners);
    // Reversing the list also turns each triangle over, so its first and last corners are swapped
    // back: 0 1 2 3 4 5 becomes 5 4 3 2 1 0, then 3 4 5 0 1 2.
    for (std::size_t i = 0; i < corners.size(); i += 3) std::swap(corners[i], corners[i + 2]);
  }

  void LoadAnimations() {
    constexpr float MixTime = 0.1f;
    std::vector<std::string> names;
    std::vector<AnimationSet::Joint> joints;
    for (const ModelAsset::Node& node : asset.nodes) {
      names.push_back(node.name);
      joints.push_back({node.name, node.pose});
    }
    std::vector<AnimationState> states;
    for (const auto& [name, clip] : file.animations) {
      states.push_back({name, name, MakeClip(clip, names, ClipStyle::Values), {}, MixTime});
    }
    asset.animations = new AnimationSet(std::move(joints), std::move(states));
  }

  const ModelFile& file;
  ModelAsset& asset;
  const bool isFine;
};
RACER_ASSET(ModelAsset, &ModelLoader::Load);

// Drops empty lists from the end only, since lists and materials are matched by index. Opaque data
// keeps one list and one material; purely transparent data keeps an empty first list and both
// materials. Without triangles, the look has no mesh.
ModelAsset::Look ModelAsset::MakeLook(MeshData data) const {
  while (!data.parts.empty() && data.parts.back().empty()) data.parts.pop_back();
  if (data.parts.empty()) return {};
  Look look{nullptr, {material, transparentMaterial}};
  look.materials.resize(data.parts.size());
  look.mesh = &Mesh::Create(std::move(data));
  return look;
}

const ModelAsset::Look& ModelAsset::GetWhole() {
  if (whole.mesh) return whole;
  MeshData data;
  std::vector<Matrix4> matrices;
  for (const Node& node : nodes) {
    const Matrix4 local = node.pose.GetMatrix();
    // Includes the root's own pose, and finds the parent's matrix ready because parents come
    // first. With a root at the origin scaled by 2, a child at x = 3 ends up at x = 6.
    matrices.push_back(node.parent < 0 ? local : matrices[node.parent] * local);
    if (node.look.mesh) data.Append(node.look.mesh->GetData(), matrices.back());
  }
  return whole = MakeLook(std::move(data));
}

}  // namespace racer::engine
