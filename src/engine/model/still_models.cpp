#include "engine/model/still_models.h"

#include <ranges>

#include "engine/data/templates.h"

namespace racer::engine {

RACER_COMPONENT(StillModels);

void StillModels::OnFirstFrame() {
  const Matrix4 toOwn = glm::inverse(GetTransform().GetMatrix());
  MeshData whole;
  std::vector<Ref<Material>> materials;
  // What stands before the walls follows them, and hides them best when it is drawn first.
  const auto parts = GetComponentsInChildren<MeshRenderer>();
  for (MeshRenderer* part : parts | std::views::reverse) {
    if (!part->mesh) continue;
    whole.Append(part->mesh->GetData(), toOwn * part->GetTransform().GetMatrix());
    // All models wear the same: a solid surface, and a clear one behind it.
    if (part->materials.size() > materials.size()) materials = part->materials;
    part->SetEnabled(false);
  }
  mesh = &Mesh::Create(std::move(whole));
  auto& renderer = GetObject().AddComponent<MeshRenderer>();
  renderer.mesh = mesh;
  renderer.materials = std::move(materials);
}

}  // namespace racer::engine
