/*
 * Leaves a trail of fading poses behind a model. A task started by play() adds one merged mesh per
 * interval to list_afterimage_mesh, and OnLateUpdate draws the copies, fades them and removes the
 * expired ones. Because drawing does not depend on the task, copies outlive stop(). The list owns
 * its meshes and materials, so DestroyResources must run before an entry is dropped.
 */
#include "race/effects/afterimage_control.h"

#include "engine/data/assets.h"
#include "engine/loop/time.h"
#include "engine/model/athlete.h"
#include "engine/task/waits.h"

namespace racer::race {

RACER_COMPONENT(Afterimage_control);

namespace {

constexpr float FirstAlpha = 0.8f;

// Returns the renderer's mesh in its current pose. Uses the mesh for AthleteDetail::Full even if a
// finer one is shown, because the copies fade quickly.
engine::MeshData BakePose(engine::SkinnedMeshRenderer& renderer, const engine::Athlete* athlete) {
  auto* species = athlete ? engine::FindAsset<engine::AthleteSpecies>(athlete->species) : nullptr;
  for (std::size_t i = 0; species && i < engine::AthletePartNames.size(); ++i) {
    const auto part = static_cast<engine::AthletePart>(i);
    if (athlete->GetMesh(part) != &renderer) continue;
    // The mesh is swapped only for the bake and put back at once, so the visible model keeps its
    // detail.
    const engine::Ref<engine::Mesh> shown = std::exchange(renderer.mesh, species->GetMesh(part));
    engine::MeshData pose = renderer.BakePose();
    renderer.mesh = shown;
    return pose;
  }
  return renderer.BakePose();
}

}  // namespace

void Afterimage_control::Afterimage_mesh::DestroyResources() const {
  engine::Destroy(mesh);
  engine::Destroy(material);
}

void Afterimage_control::play() {
  // The old task must end before routine is overwritten, or it would go on making copies with its
  // id lost.
  stop();
  RemoveAll();
  routine = engine::StartTask(*this, MakeCopies());
}

void Afterimage_control::play(float, float interval, float afterimage_show) {
  time_interval = interval;
  time_afterimage_show = afterimage_show;
  play();
}

void Afterimage_control::stop() { engine::StopTask(std::exchange(routine, 0)); }

engine::Task<> Afterimage_control::MakeCopies() {
  if (array_skinned_mesh_renderer.empty() && array_mesh_filter.empty()) co_return;
  // This is read once, so changing time_total_duration does not affect a running task.
  const bool makesCopies = time_total_duration > 0;
  while (makesCopies) {
    MakeCopy();
    co_await engine::Seconds(time_interval);
  }
}

void Afterimage_control::MakeCopy() {
  // All parts are merged into one mesh in world space, with one material.
  engine::MeshData copy;
  for (const auto& renderer : array_skinned_mesh_renderer) {
    if (renderer) copy.Append(BakePose(*renderer, GetComponent<engine::Athlete>()));
  }
  for (const auto& renderer : array_mesh_filter) {
    if (renderer && renderer->mesh) {
      // This mesh is in local space and needs the matrix, while a baked pose is appended as it is.
      copy.Append(renderer->mesh->GetData(), renderer->GetTransform().GetMatrix());
    }
  }
  // Each copy has its own material, because copies of different age need different alpha.
  list_afterimage_mesh.push_back(
      {&engine::Mesh::Create(std::move(copy)),
       &engine::Material::Create(material_afterimage ? *material_afterimage : engine::Surface()),
       time_afterimage_show});
}

void Afterimage_control::OnLateUpdate() {
  for (Afterimage_mesh& copy : list_afterimage_mesh) {
    // With a lifetime of 0.3 seconds and 0.15 left, left is 0.5 and the alpha is 0.4.
    const float left = std::max(0.0f, copy.left_time / time_afterimage_show);
    copy.material->color.a = left * FirstAlpha;
    engine::DrawMesh(*copy.mesh, engine::Matrix4(1), *copy.material, GetObject().GetLayer());
    copy.left_time -= engine::Time::Delta();
  }
  std::erase_if(list_afterimage_mesh, [](const Afterimage_mesh& copy) {
    if (copy.left_time <= 0) copy.DestroyResources();
    return copy.left_time <= 0;
  });
}

void Afterimage_control::RemoveAll() {
  for (const Afterimage_mesh& copy : list_afterimage_mesh) copy.DestroyResources();
  list_afterimage_mesh.clear();
}

}  // namespace racer::race
