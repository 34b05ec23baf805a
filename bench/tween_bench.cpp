// Measures one update of ten thousand running tweens. It should take at most 2 ms.
#include <benchmark/benchmark.h>

#include "engine/loop/engine.h"
#include "engine/scene/transform.h"
#include "engine/tween/tween.h"
#include "engine/tween/tween_system.h"

namespace racer::engine {
namespace {

constexpr int Count = 10'000;

void RunTweens(benchmark::State& state) {
  Engine engine(MakeNullHost());
  for (int i = 0; i < Count; ++i) {
    SceneObject& object = SceneObject::Create("moved");
    const float far = static_cast<float>(i + 1);
    // Creates 2500 tweens of each kind, so the result mixes moves, eased scales and rotations, and
    // sequences.
    switch (i % 4) {
      case 0:
        // The huge duration keeps the tweens running, so that the number of updated tweens does
        // not shrink during the measurement.
        Tween::LocalMove(object, Vector3(far), 1e6f);
        break;
      case 1:
        Tween::Scale(object, far, 1e6f).SetEase(Ease::OutBack);
        break;
      case 2:
        Tween::LocalRotate(object, {0, 90, 0}, 1e6f).SetEase(Ease::InOutSine);
        break;
      default:
        Sequence().Append(Tween::LocalMoveY(object, far, 1e6f));
    }
  }
  // Runs a whole frame before the timing, which keeps the tweens' first update out of the result.
  // The loop then calls only the tween phase.
  engine.RunFrame(1.0 / 60);
  for (auto _ : state) TweenSystem::Instance().OnPhase(Phase::Tweens);
}
BENCHMARK(RunTweens)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace racer::engine

BENCHMARK_MAIN();
