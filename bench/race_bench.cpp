#include <algorithm>
#include <vector>

#include "bench/count_allocations.h"
#include "bench/measure.h"
#include "engine/loop/engine.h"
#include "server/battle/direct_race.h"

// The game's own work for one picture of a race: 8 athletes and 40 things on the track, with land,
// effects and interface. Drawing calls count; what a graphics card does with them does not.
int main() {
  using namespace racer;
  constexpr double Frame = 1.0 / 60, MostSeconds = 0.004;
  constexpr int Frames = 600;
  setenv("ALSOFT_DRIVERS", "null", 1);
  setenv("GALLIUM_NOOP", "1", 1);  // the driver takes all calls and draws nothing
  engine::Engine engine(engine::MakeOffscreenHost({1080, 1920}));
  auto& race = engine::SceneObject::Create("race").AddComponent<server::DirectRace>();
  race.Begin({.mapId = 101, .firstFrame = 140, .things = 40});
  while (!race.IsShown()) engine.RunFrame(Frame);
  race.Prepare(Frames / 6 + 100);
  for (int i = 0; i < 300; ++i) engine.RunFrame(Frame);

  std::vector<double> seconds;
  std::vector<std::size_t> allocations;
  for (int i = 0; i < Frames; ++i) {
    const std::size_t before = bench::created;
    const auto start = std::chrono::steady_clock::now();
    engine.RunFrame(Frame);
    seconds.push_back(
        std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    allocations.push_back(bench::created - before);
  }
  std::sort(seconds.begin(), seconds.end());
  std::sort(allocations.begin(), allocations.end());
  bench::Report("milliseconds of a race's frame, median", seconds[Frames / 2] * 1000,
                MostSeconds * 1000);
  bench::Report("… of the slowest frame in a hundred", seconds[Frames * 99 / 100] * 1000,
                MostSeconds * 1000);
  bench::Report("allocations in a race's frame, median",
                static_cast<double>(allocations[Frames / 2]), 0);
  return bench::isWithinLimits ? 0 : 1;
}
