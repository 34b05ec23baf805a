#include <GLES3/gl3.h>
#include <dlfcn.h>

#include <algorithm>
#include <vector>

#include "bench/count_allocations.h"
#include "bench/overdraw.h"
#include "engine/loop/engine.h"
#include "engine/render/picture.h"
#include "engine/render/shader.h"
#include "server/battle/direct_race.h"

using namespace racer;

namespace {

constexpr double Frame = 1.0 / 60;
const std::vector<int> Clothes{3520, 13120, 23120};  // hat, glasses and wings

std::size_t triangles = 0;  // that the driver was told to draw

// Starts a race and runs frames until it is visible. Returns the time of the longest frame in
// seconds.
double Enter(engine::Engine& engine, server::DirectRace& race, int mapId) {
  race.Begin({.mapId = mapId, .firstFrame = 140, .things = 40, .clothes = Clothes});
  double longest = 0;
  while (!race.IsShown()) {
    const double start = bench::GetProcessorTime();
    engine.RunFrame(Frame);
    longest = std::max(longest, bench::GetProcessorTime() - start);
  }
  return longest;
}

// A game in the middle of a race.
struct Race {
  Race() {
    auto& race = engine::SceneObject::Create("race").AddComponent<server::DirectRace>();
    Enter(engine, race, 101);
    race.Prepare(100);
    engine::SetIsDrawing(false);
    for (int i = 0; i < 300; ++i) engine.RunFrame(Frame);
    engine::SetIsDrawing(true);
  }
  engine::Engine engine{engine::MakeOffscreenHost({1080, 1920})};
};

}  // namespace

// Intercept the engine's calls to the driver.
extern "C" void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* first) {
  static const auto draw =
      reinterpret_cast<decltype(&glDrawElements)>(dlsym(RTLD_NEXT, "glDrawElements"));
  triangles += count / 3;
  draw(mode, count, type, first);
}
extern "C" void glDrawElementsInstanced(GLenum mode, GLsizei count, GLenum type, const void* first,
                                        GLsizei instances) {
  static const auto draw = reinterpret_cast<decltype(&glDrawElementsInstanced)>(
      dlsym(RTLD_NEXT, "glDrawElementsInstanced"));
  triangles += static_cast<std::size_t>(count) / 3 * instances;
  draw(mode, count, type, first, instances);
}

// Measures the game's processor time in each frame of a race with 8 dressed athletes, 40 objects on
// the track, scenery, effects and the interface. This includes draw calls, but not the work of the
// graphics card. Also measures the overdraw.
int main() {
  constexpr double MaxSeconds = 0.004, MaxLoadingFrame = 0.012;
  constexpr int Frames = 600;
  setenv("ALSOFT_DRIVERS", "null", 1);
  bench::ReportOverdraw<Race>("overdraw of a race, fragments per pixel", 5);
  setenv("GALLIUM_NOOP", "1", 1);  // the driver accepts all calls but draws nothing
  engine::Engine engine(engine::MakeOffscreenHost({1080, 1920}));
  // Runs another race first. In the game, the resources that all races share are already loaded.
  const auto begin = []() -> auto& {
    return engine::SceneObject::Create("race").AddComponent<server::DirectRace>();
  };
  auto& earlier = begin();
  Enter(engine, earlier, 103);
  engine::Destroy(&earlier.GetObject());
  for (int i = 0; i < 300; ++i) engine.RunFrame(Frame);
  auto& race = begin();
  bench::Report("longest frame while the race loads, ms", Enter(engine, race, 101) * 1000,
                MaxLoadingFrame * 1000);
  race.Prepare(Frames / 6 + 100);
  for (int i = 0; i < 300; ++i) engine.RunFrame(Frame);

  std::vector<double> seconds;
  std::vector<std::size_t> allocations;
  int mostCalls = 0;
  std::size_t mostTriangles = 0;
  for (int i = 0; i < Frames; ++i) {
    engine::TakeDrawCalls();
    triangles = 0;
    const std::size_t before = bench::threadAllocations;
    const double start = bench::GetProcessorTime();
    engine.RunFrame(Frame);
    seconds.push_back(bench::GetProcessorTime() - start);
    allocations.push_back(bench::threadAllocations - before);
    mostCalls = std::max(mostCalls, engine::TakeDrawCalls());
    mostTriangles = std::max(mostTriangles, triangles);
  }
  std::ranges::sort(seconds);
  std::ranges::sort(allocations);
  bench::Report("frame of a race, median, ms", seconds[Frames / 2] * 1000, MaxSeconds * 1000);
  bench::Report("frame of a race, 99th percentile, ms", seconds[Frames * 99 / 100] * 1000,
                MaxSeconds * 1000);
  bench::Report("allocations per frame of a race, median",
                static_cast<double>(allocations[Frames / 2]), 0);
  bench::Report("most draw calls in a frame of a race", mostCalls, 150);
  bench::Report("most thousand triangles in a frame of a race",
                static_cast<double>(mostTriangles) / 1000, 500);
  return bench::isWithinLimits ? 0 : 1;
}
