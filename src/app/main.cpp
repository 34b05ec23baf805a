#include <unistd.h>

#include <csignal>
#include <cstring>
#include <iostream>

#include "app/asset_check.h"
#include "app/film.h"
#include "app/game.h"
#include "app/logged_errors.h"
#include "app/options.h"
#include "app/pictures.h"
#include "app/temporary_home.h"
#include "app/tour.h"
#include "core/platform/default_api.h"
#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/host/device.h"
#include "engine/net/url.h"
#include "engine/text/icons.h"
#include "engine/text/style_guide.h"
#include "net/config/built_in.h"
#include "server/local_server.h"

namespace racer::app {

using namespace engine;

namespace {

// Sets the folder for the player's data. Each server gets a separate folder, because it has its own
// players.
void ChooseDataFolder(const Options& options) {
  if (!options.home.empty()) Device::SetDataFolder(options.home);
  const std::filesystem::path& home = Device::GetDataFolder();
  if (options.server.empty()) return;
  const Url url = *ParseUrl(options.server);
  Device::SetDataFolder(home / "servers" / EscapeUrl(url.host + ":" + url.port));
}

// Checks the assets that everything depends on, so that errors are reported at once.
void CheckBasicAssets() {
  StyleGuide::Get();
  FindIconLook("coins");
  net::CheckBuiltInTables();
}

// Starts the crash report first, because an update may crash the game before its first frame.
void Play(const Options& options) {
  CrashReport::Start(CrashReport::GetFile());
  Game(options.size, options.server).Play();
}

// Creates the folder. Throws at once if it is not writable, because the drawing that follows may
// take a minute.
void PrepareFolder(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  if (access(folder.c_str(), W_OK) == 0) return;
  throw std::runtime_error(
      fmt::format("cannot write to {}: {}", folder.string(), std::strerror(errno)));
}

// Throws if errors are logged while drawing. Crashes are reported to stderr.
void Draw(void (*draw)(const Options&), const Options& options, const std::filesystem::path& file) {
  CrashReport::Start("/dev/stderr");
  PrepareFolder(std::filesystem::absolute(file).parent_path());
  LoggedErrors errors;
  draw(options);
  if (!errors.Take().empty()) throw std::runtime_error("drawn, but with errors");
}

void Check() {
  setenv("ALSOFT_DRIVERS", "null", 0);
  const TemporaryHome home;
  const Engine engine(MakeNullHost());
  const std::vector<std::string> mistakes = FindAssetErrors();
  for (const std::string& mistake : mistakes) std::cout << mistake << '\n';
  if (!mistakes.empty()) throw std::runtime_error("the assets have errors");
  std::cout << "No errors in the assets.\n";
}

bool HasDisplay() {
  return std::ranges::any_of(std::array{"DISPLAY", "WAYLAND_DISPLAY"}, [](const char* variable) {
    const char* const display = std::getenv(variable);
    return display && *display;
  });
}

// Runs a server until a signal stops it.
void Serve(const Options& options) {
  sigset_t stops;
  sigemptyset(&stops);
  sigaddset(&stops, SIGINT);
  sigaddset(&stops, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &stops, nullptr);
  const server::LocalServer server(
      {Device::GetDataFolder() / "server", static_cast<std::uint16_t>(*options.serve)});
  std::cout << fmt::format("The server is running at {0}\nJoin it with --server {0} --home FOLDER",
                           server.GetHttpUrl())
            << std::endl;
  int signal = 0;
  sigwait(&stops, &signal);
}

void Run(const Options& options) {
  if (options.checks) return Check();
  ChooseDataFolder(options);
  CheckBasicAssets();
  if (options.serve) {
    Serve(options);
  } else if (!options.film.empty()) {
    Draw(&DrawFilm, options, options.film);
  } else if (!options.picture.empty()) {
    Draw(&DrawPicture, options, options.out);
  } else if (!options.sheet.empty()) {
    Draw(&DrawSheet, options, options.sheet);
  } else if (!options.tour.empty()) {
    PrepareFolder(options.tour);
    DrawTour(options);
  } else if (HasDisplay()) {
    Play(options);
  } else if (!options.server.empty()) {
    throw std::runtime_error("there is no display; cannot play on " + options.server);
  } else {
    std::cout << "There is no display: drawing a tour instead.\n";
    Options tour = options;
    tour.tour = "pictures";
    PrepareFolder(tour.tour);
    DrawTour(tour);
  }
}

}  // namespace
}  // namespace racer::app

int main(int count, char** arguments) {
  using namespace racer::app;
  const std::vector<std::string> options(arguments + 1, arguments + count);
  const auto has = [&](const char* option) { return std::ranges::count(options, option) > 0; };
  try {
    if (has("--help")) {
      std::cout << Options::Usage;
    } else if (has("--version")) {
      std::cout << "racer " << racer::core::DefaultAPI().GetVersionCode() << '\n';
    } else {
      Run(Options::Parse(options));
    }
    return 0;
  } catch (const InvalidOption& error) {
    std::cerr << error.what() << "; see --help\n";
    return 2;
  } catch (const std::exception& error) {
    racer::engine::LogError(error.what());
    return 1;
  }
}
