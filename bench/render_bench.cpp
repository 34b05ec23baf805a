#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "bench/measure.h"
#include "engine/animation/animator.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/model/athlete.h"
#include "engine/model/model.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"

// Measures the processor's work for one frame of a race: 8 running athletes and 40 props, with
// shadows. It may take 4 ms, so "used budget" must not exceed 1.
namespace racer::engine {
namespace {

using namespace bench;

void FillScene() {
  SceneObject& camera = SceneObject::Create("camera");
  camera.AddComponent<Camera>();
  camera.GetTransform().SetPosition({0, 3, -12});
  SceneObject& sun = SceneObject::Create("sun");
  sun.GetTransform().SetEuler({50, 30, 0});
  sun.AddComponent<Light>();
  sun.AddComponent<Atmosphere>().showsSky = true;

  const char* const species[] = {"Vivi", "Clover", "BigP", "Cat", "Taro", "Lando", "Max", "Tony"};
  for (int i = 0; i < 8; ++i) {
    Athlete& athlete = SceneObject::Create("athlete").AddComponent<Athlete>();
    athlete.Show(species[i]);
    athlete.GetTransform().SetPosition({i - 4, 0, i});
    athlete.GetComponent<Animator>()->Play("Run", i / 8.0f);
  }
  const char* const props[] = {"FarmTree",  "FarmCart",       "FarmBarn",     "FarmStand",
                               "FarmFence", "FarmSunflowers", "FarmHaystack", "InteractCow"};
  for (int i = 0; i < 40; ++i) {
    CreateModel(props[i % 8]).GetTransform().SetPosition({i % 10 * 2 - 9, 0, i / 10 * 3});
  }
}

void DrawRace(benchmark::State& state) {
  // Mesa accepts all calls but draws nothing, so only the work of the game and the driver counts.
  setenv("GALLIUM_NOOP", "1", 1);
  Engine engine(MakeOffscreenHost({540, 960}));
  FillScene();
  const auto step = [&] { engine.RunFrame(1.0 / 60); };
  for (int i = 0; i < 5; ++i) step();
  const std::size_t before = allocations;
  const double start = Time::SinceStart();
  for (auto _ : state) step();
  const auto frames = static_cast<double>(state.iterations());
  state.counters["used budget"] = (Time::SinceStart() - start) / frames / 0.004;
  state.counters["allocations"] = static_cast<double>(allocations - before) / frames;
}
BENCHMARK(DrawRace)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace racer::engine

BENCHMARK_MAIN();
