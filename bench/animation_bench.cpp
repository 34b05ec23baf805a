#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "bench/measure.h"
#include "engine/animation/animator.h"
#include "engine/data/assets.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/model/athlete.h"

// Measures how long it takes to pose the 8 athletes of a race, which may take 1 ms per frame, and
// to load another species, which may take 4 ms. "used budget" must not exceed 1.
namespace racer::engine {
namespace {

using namespace bench;

void PoseAthletes(benchmark::State& state) {
  Engine engine(MakeNullHost());
  constexpr const char* Runners[] = {"Lando", "Cat",  "Marmot", "Parrot",
                                     "Hippo", "Bull", "Vivi",   "Max"};
  for (const char* name : Runners) {
    auto& athlete = SceneObject::Create(name).AddComponent<Athlete>();
    athlete.Show(name);
    athlete.GetComponent<Animator>()->SetTrigger("Run");
  }
  const auto step = [&] {
    engine.RunFrame(1.0 / 60);
    // Computes the joint matrices, as the renderer does.
    for (const MeshRenderer* mesh : MeshRenderer::GetAll()) {
      for (std::size_t joint = 0; joint < mesh->mesh->GetData().joints.size(); ++joint) {
        benchmark::DoNotOptimize(mesh->GetJointMatrix(joint));
      }
    }
  };
  for (int frame = 0; frame < 60; ++frame) step();
  const std::size_t before = allocations;
  const double start = Time::SinceStart();
  for (auto _ : state) step();
  const auto frames = static_cast<double>(state.iterations());
  state.counters["used budget"] = (Time::SinceStart() - start) / frames / 0.001;
  state.counters["allocations"] = static_cast<double>(allocations - before) / frames;
}
BENCHMARK(PoseAthletes)->Unit(benchmark::kMicrosecond);

void LoadSpecies(benchmark::State& state) {
  Engine engine(MakeNullHost());
  FindAsset<AthleteSpecies>("Cat");
  const double start = Time::SinceStart();
  for (auto _ : state) {
    Destroy(FindAsset<AthleteSpecies>("Vivi"));
    FreeDestroyedObjects();
    FindAsset<AthleteSpecies>("Vivi");
  }
  const auto loads = static_cast<double>(state.iterations());
  state.counters["used budget"] = (Time::SinceStart() - start) / loads / 0.004;
}
BENCHMARK(LoadSpecies)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace racer::engine

BENCHMARK_MAIN();
