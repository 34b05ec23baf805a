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

// Measures the game's processor time in each frame of the whole tour, because players notice slow
// frames as stutter. Includes draw calls, but not the work of the graphics card. The first tour
// creates what is created once per device, such as music. Only the second one is measured. Real
// drivers also cache compiled shaders, but the one that draws nothing does not, so shaders are
// timed separately.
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
  MeasuredTour(const app::Options& options, fs::path kept) : Tour(options), kept(std::move(kept)) {
    Copy(this->kept, engine::Device::GetCacheFolder());
  }
  ~MeasuredTour() override { Copy(engine::Device::GetCacheFolder(), kept); }

  int Report() const {
    int count = 0;
    for (const Frame& frame : frames) {
      if (frame.seconds + frame.compiling <= Longest) continue;
      fmt::print("  {:5.1f} ms in \"{}\", {:.1f} s after it began", 1000 * frame.seconds,
                 frame.stage, frame.place);
      if (frame.compiling > 0) fmt::print(", and {:.1f} ms of shaders", 1000 * frame.compiling);
      fmt::print("\n");
      count += frame.seconds > Longest;
    }
    return count;
  }

 private:
  struct Frame {
    std::string stage;
    double place = 0, seconds = 0, compiling = 0;
  };

  static void Copy(const fs::path& from, const fs::path& to) {
    if (!fs::exists(from)) return;
    fs::create_directories(to);
    fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
  }

  void RunGame(double seconds) override {
    if (frames.empty() || frames.back().stage != GetStage()) place = 0;
    // Between players the tour returns to the home without drawing. The next frame then creates all
    // images at once, so it does not count.
    const int unseen = engine::Time::FrameCount() - lastFrame;
    engine::SetIsDrawing(true);
    compiling = 0;
    const double start = bench::GetProcessorTime();
    Tour::RunGame(seconds);
    const double taken = bench::GetProcessorTime() - start - compiling;
    lastFrame = engine::Time::FrameCount();
    place += seconds;
    if (unseen < MaxUnseen) frames.push_back({GetStage(), place, taken, compiling});
  }

  static constexpr int MaxUnseen = 10;

  const fs::path kept;
  std::vector<Frame> frames;
  double place = 0;
  int lastFrame = 0;
};

// Runs the action in a separate process, as when a player starts the game.
template <class Action>
bool RunApart(Action&& action) {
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
    bench::Report("frames of the tour over 12 ms", tour.Report(), 0);
    return bench::isWithinLimits;
  };
  const bool isGood = RunApart([&] { return play(false); }) && RunApart([&] { return play(true); });
  fs::remove_all(folder);
  return isGood ? 0 : 1;
}
