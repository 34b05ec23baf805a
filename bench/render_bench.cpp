#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/scene.h"

// The work of the processor for one picture of a race: 8 athletes of three skinned meshes and 40
// props of four meshes, with shadows. "limit" is the part of the 4 ms that it may take.
namespace {

std::atomic<std::size_t> allocations = 0;

}  // namespace

[[gnu::noinline]] void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace racer::engine {
namespace {

// A strip of triangles with as many corners as a part of an athlete has.
MeshData MakeStrip(int corners, int joints) {
  MeshData data;
  data.parts.emplace_back();
  for (int i = 0; i < corners; ++i) {
    const auto index = static_cast<std::uint32_t>(i);
    data.vertices.push_back(
        {.position = Vector3(i % 2, i * 0.001f, 0.1f), .joint = joints ? i % joints : 0});
    if (i >= 2) data.parts[0].insert(data.parts[0].end(), {index - 2, index - 1, index});
  }
  for (int i = 0; i < joints; ++i) data.joints.push_back(fmt::format("bone{}", i));
  return data;
}

void AddAthlete(Vector3 position, std::span<Mesh* const> meshes, Material& material) {
  SceneObject& model = SceneObject::Create("athlete");
  model.GetTransform().SetPosition(position);
  SceneObject* parent = &model;
  for (int i = 0; i < 34; ++i) parent = &SceneObject::Create(fmt::format("bone{}", i), parent);
  for (Mesh* mesh : meshes) {
    auto& renderer = SceneObject::Create("mesh", &model).AddComponent<SkinnedMeshRenderer>();
    renderer.mesh = mesh;
    renderer.materials = {&material};
    renderer.BindBones(model);
  }
}

void FillScene() {
  SceneObject& camera = SceneObject::Create("camera");
  camera.AddComponent<Camera>();
  camera.GetTransform().SetPosition({0, 3, -12});
  SceneObject& sun = SceneObject::Create("sun");
  sun.GetTransform().SetEuler({50, 30, 0});
  sun.AddComponent<Light>();
  sun.AddComponent<Atmosphere>().showsSky = true;

  Material& material = Material::Create({.softness = 0.3f, .rim = 1});
  Mesh* const skins[] = {&Mesh::Create(MakeStrip(2500, 34)), &Mesh::Create(MakeStrip(400, 8)),
                         &Mesh::Create(MakeStrip(400, 6))};
  for (int i = 0; i < 8; ++i) AddAthlete({i - 4, 0, i}, skins, material);
  std::vector<Mesh*> shapes;
  for (int i = 0; i < 40; ++i) shapes.push_back(&Mesh::Create(MakeStrip(300, 0)));
  for (int i = 0; i < 160; ++i) {
    auto& renderer = SceneObject::Create("prop").AddComponent<MeshRenderer>();
    renderer.mesh = shapes[static_cast<std::size_t>(i) % shapes.size()];
    renderer.materials = {&material};
    renderer.GetTransform().SetPosition({i % 10 - 5, 0, i / 10});
  }
}

void DrawRace(benchmark::State& state) {
  // Mesa takes all calls but draws nothing: only our side and the driver's count.
  setenv("GALLIUM_NOOP", "1", 1);
  Engine engine(MakeOffscreenHost({540, 960}));
  FillScene();
  const auto& athletes = Scene::Instance().GetRoots();
  const auto step = [&] {
    for (SceneObject* root : athletes) {
      if (root->GetName() == "athlete") root->GetTransform().Rotate({0, 1, 0});
    }
    engine.RunFrame(1.0 / 60);
  };
  for (int i = 0; i < 5; ++i) step();
  const std::size_t before = allocations;
  const double start = Time::SinceStart();
  for (auto _ : state) step();
  const auto frames = static_cast<double>(state.iterations());
  state.counters["limit"] = (Time::SinceStart() - start) / frames / 0.004;
  state.counters["new"] = static_cast<double>(allocations - before) / frames;
}
BENCHMARK(DrawRace)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace racer::engine

BENCHMARK_MAIN();
