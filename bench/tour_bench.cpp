#include <GLES3/gl3.h>
#include <dlfcn.h>
#include <fmt/core.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <vector>

#include "app/tour.h"
#include "bench/measure.h"
#include "engine/host/device.h"
#include "engine/loop/time.h"
#include "engine/render/picture.h"

// Measures the game's processor time in each frame of the whole tour, because slow frames look like
// stutter. This includes draw calls, but not the work of the graphics card. The first tour creates
// what the game creates once per device, such as music. Only the second tour is measured. Shaders
// are timed separately: real drivers cache them, but the driver that is used here does not.
namespace {

using namespace racer;
namespace fs = std::filesystem;

constexpr double Longest = 0.012;

double compiling = 0;  // seconds spent on shaders in the current frame

void TimeCompiler(const char* function, GLuint name) {
  const double start = bench::GetProcessorTime();
  reinterpret_cast<void (*)(GLuint)>(dlsym(RTLD_NEXT, function))(name);
  compiling += bench::GetProcessorTime() - start;
}

class MeasuredTour : public app::Tour {
 public:
  MeasuredTour(const app::Options& options, fs::path cache)
      : Tour(options), cache(std::move(cache)) {
    Copy(this->cache, engine::Device::GetCacheFolder());
  }
  ~MeasuredTour() override { Copy(engine::Device::GetCacheFolder(), cache); }

  int Report() const {
    int count = 0;
    for (const Frame& frame : frames) {
      if (frame.seconds + frame.compiling <= Longest) continue;
      fmt::print("  {:5.1f} ms in \"{}\", {:.1f} s after its start", 1000 * frame.seconds,
                 frame.stage, frame.stageTime);
      if (frame.compiling > 0) fmt::print(", and {:.1f} ms of shaders", 1000 * frame.compiling);
      fmt::print("\n");
      count += frame.seconds > Longest;
    }
    return count;
  }

 private:
  struct Frame {
    std::string stage;
    double stageTime = 0, seconds = 0, compiling = 0;
  };

  static void Copy(const fs::path& from, const fs::path& to) {
    if (!fs::exists(from)) return;
    fs::create_directories(to);
    fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
  }

  void RunGame(double seconds) override {
    if (frames.empty() || frames.back().stage != GetStage()) stageTime = 0;
    // Between two players, the tour returns home without drawing. The next frame does not count,
    // because it creates all images at once.
    const int skippedFrames = engine::Time::FrameCount() - lastFrame;
    engine::SetIsDrawing(true);
    compiling = 0;
    const double start = bench::GetProcessorTime();
    Tour::RunGame(seconds);
    const double taken = bench::GetProcessorTime() - start - compiling;
    lastFrame = engine::Time::FrameCount();
    stageTime += seconds;
    if (skippedFrames < MaxSkipped) frames.push_back({GetStage(), stageTime, taken, compiling});
  }

  static constexpr int MaxSkipped = 10;

  const fs::path cache;
  std::vector<Frame> frames;
  double stageTime = 0;
  int lastFrame = 0;
};

// Runs the action in a separate process, as when a player starts the game.
template <class Action>
bool RunInProcess(Action&& action) {
  if (const pid_t child = fork()) {
    int status = 1;
    waitpid(child, &status, 0);
    return status == 0;
  }
  std::exit(action() ? 0 : 1);
}

}  // namespace

// Intercept the engine's calls to the driver.
extern "C" void glCompileShader(GLuint shader) { TimeCompiler("glCompileShader", shader); }
extern "C" void glLinkProgram(GLuint program) { TimeCompiler("glLinkProgram", program); }

int main(int count, char** arguments) {
  setenv("ALSOFT_DRIVERS", "null", 1);
  setenv("GALLIUM_NOOP", "1", 1);  // the driver accepts all calls but draws nothing
  const fs::path folder = fs::temp_directory_path() / fmt::format("racer_tour_{}", getpid());
  fs::create_directories(folder / "pictures");
  app::Options options;
  options.tour = folder / "pictures";
  if (count > 1) options.state = arguments[1];  // measures a single stage
  const auto play = [&](bool isMeasured) {
    MeasuredTour tour(options, folder / "cache");
    tour.Play();
    if (!isMeasured) return true;
    bench::Report("frames of the tour that take more than 12 ms", tour.Report(), 0);
    return bench::isWithinLimits;
  };
  const bool isGood =
      RunInProcess([&] { return play(false); }) && RunInProcess([&] { return play(true); });
  fs::remove_all(folder);
  return isGood ? 0 : 1;
}
