#include "engine/model/still_models.h"

#include <ranges>

#include "engine/data/templates.h"

namespace racer::engine {

RACER_COMPONENT(StillModels);

void StillModels::OnFirstFrame() {
  const Matrix4 toOwn = glm::inverse(GetTransform().GetMatrix());
  MeshData whole;
  std::vector<Ref<Material>> materials;
  // Adds the models in reverse order, so that furniture, which comes after the walls, is drawn
  // first. The GPU then does not shade the walls behind it.
  const auto parts = GetComponentsInChildren<MeshRenderer>();
  std::size_t size = 0;
  for (const MeshRenderer* part : parts) {
    if (part->mesh) size += part->mesh->GetData().vertices.size();
  }
  whole.vertices.reserve(size);
  for (MeshRenderer* part : parts | std::views::reverse) {
    if (!part->mesh) continue;
    whole.Append(part->mesh->GetData(), toOwn * part->GetTransform().GetMatrix());
    // Uses the longest list of materials. All models have equal materials: an opaque one, then a
    // transparent one.
    if (part->materials.size() > materials.size()) materials = part->materials;
    part->SetEnabled(false);
  }
  mesh = &Mesh::Create(std::move(whole));
  auto& renderer = GetObject().AddComponent<MeshRenderer>();
  renderer.mesh = mesh;
  renderer.materials = std::move(materials);
}

}  // namespace racer::engine
