#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <future>
#include <thread>

#include "app/sample_player.h"
#include "bench/measure.h"
#include "core/loading/platform_splash.h"
#include "engine/host/device.h"
#include "engine/loop/engine.h"
#include "engine/model/athlete_species.h"
#include "engine/scene/scene.h"
#include "launch/account/network_settings.h"
#include "server/local_server.h"
#include "server/progression/guides.h"
#include "ui/home/home_ui.h"

// Measures the time from the start of the program until the player can use the home. The game uses
// the local server and runs at 60 frames per second, without drawing. The first start creates the
// player, the database and the tables; the second start finds them.
namespace {

using namespace racer;
using Clock = std::chrono::steady_clock;

struct Start {
  double seconds = 0, slowestFrame = 0;
};

bool IsHomeVisible() {
  const auto splash = core::PlatformSplash::Instance();
  return ui::HomeUI::InsHome() && splash &&
         !splash->GetComponentInChildren<core::PlatformLoading>();
}

Start Measure() {
  constexpr std::chrono::duration<double> Frame{1.0 / 60};
  const auto begin = Clock::now();
  // As in app::Game, other threads do this work while the driver is loading.
  const auto reading = std::async(std::launch::async, &engine::ReadSharedAnimations);
  auto starting = std::async(std::launch::async, [] {
    return std::make_unique<server::LocalServer>(
        server::ServerOptions{.dataFolder = engine::Device::GetDataFolder() / "server",
                              .welcome = &server::FinishGuides});
  });
  std::unique_ptr<engine::Host> host = engine::MakeOffscreenHost({1080, 1920});
  const std::unique_ptr<server::LocalServer> world = starting.get();
  launch::NetworkSettings::SetDomain(launch::DomainData::Of(world->GetHttpUrl()));
  engine::Engine engine(std::move(host));
  app::AcceptTerms();
  engine::Scene::Instance().Load("First");
  Start start;
  auto last = Clock::now();
  while (!IsHomeVisible()) {
    const auto now = Clock::now();
    engine.RunFrame(std::chrono::duration<double>(now - last).count());
    last = now;
    const std::chrono::duration<double> taken = Clock::now() - now;
    start.slowestFrame = std::max(start.slowestFrame, taken.count());
    std::this_thread::sleep_for(Frame - taken);
  }
  start.seconds = std::chrono::duration<double>(Clock::now() - begin).count();
  return start;
}

// Starts the game in a separate process, as on the player's device. Returns whether the limits were
// kept.
bool StartOnce(const char* which) {
  if (const pid_t child = fork()) {
    int status = 1;
    waitpid(child, &status, 0);
    return status == 0;
  }
  const Start start = Measure();
  bench::Report(fmt::format("time to the home, {} start, s", which).c_str(), start.seconds, 0.4);
  bench::Report("  slowest frame, ms", start.slowestFrame * 1000, 100);
  std::exit(bench::isWithinLimits ? 0 : 1);
}

}  // namespace

int main() {
  setenv("ALSOFT_DRIVERS", "null", 1);
  setenv("GALLIUM_NOOP", "1", 1);
  const auto folder = std::filesystem::temp_directory_path() / fmt::format("racer_{}", getpid());
  racer::engine::Device::SetDataFolder(folder);
  const bool isFirstGood = StartOnce("first"), isSecondGood = StartOnce("second");
  std::filesystem::remove_all(folder);
  return isFirstGood && isSecondGood ? 0 : 1;
}
