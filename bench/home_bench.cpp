/*
 * Takes the home through one session and compares its processor time, allocations and draw calls
 * with limits. Game starts a local server and an engine and stops when a scene is loading or
 * present. From there main measures the opening, a return to the home, the shop, the home with
 * eight athletes, a dialog above it and the start of a walk surface build. The order matters,
 * since each step continues from the state that the one before has left. Overdraw comes first, in
 * a child process with a Game of its own.
 */
#include <algorithm>
#include <thread>
#include <vector>

#include "app/sample_player.h"
#include "app/temporary_home.h"
#include "bench/count_allocations.h"
#include "bench/overdraw.h"
#include "core/dialog/dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/host/device.h"
#include "engine/loop/engine.h"
#include "engine/navigation/walk_surface.h"
#include "engine/render/picture.h"
#include "engine/render/shader.h"
#include "engine/scene/scene.h"
#include "home/hub/hub_data.h"
#include "home/room/hub_interact_athlete.h"
#include "launch/account/network_settings.h"
#include "roster/athletes/athlete.h"
#include "server/local_server.h"
#include "ui/home/home_ui.h"
#include "ui/loading/scene_mag.h"

// Measures the game's processor time while the home opens, and then in each frame, while eight
// athletes play in the living room. This includes draw calls, but not the work of the graphics
// card. Also measures the overdraw.
using namespace racer;
using bench::GetProcessorTime;

namespace {

constexpr double Frame = 1.0 / 60;

// Counts only the calling thread, so the work of the server's threads and time spent waiting are
// left out.
double RunFrame(engine::Engine& engine) {
  const double start = GetProcessorTime();
  engine.RunFrame(Frame);
  return GetProcessorTime() - start;
}

// An athlete counts if its callback runs before this returns. Await and main poll this number to
// learn how many models are complete.
std::size_t CountModels() {
  std::size_t count = 0;
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    for (auto* athlete : root->GetComponentsInChildren<home::HubInteractAthlete>()) {
      athlete->CallOnCreateComplete([&count] { ++count; });
    }
  }
  return count;
}

// Returns a home with eight athletes, each playing on a piece of furniture.
std::shared_ptr<home::HubData> MakeFullHome() {
  using Type = home::HubElementType;
  // Entry i of `places` belongs to entry i of `models`: athlete 1 is model 2102 on place 0 of the
  // sofa, and athlete 2 is model 602 on place 1 of the same sofa.
  constexpr std::pair<Type, int> places[] = {
      {Type::Sofa, 0},       {Type::Sofa, 1},       {Type::Treadmill, 0}, {Type::Sandbag, 0},
      {Type::Trampoline, 0}, {Type::BasketBall, 0}, {Type::Barbell, 0},   {Type::PickBoard, 0}};
  constexpr std::array models{2102, 602, 802, 1402, 202, 1802, 1302, 1502};
  auto data = std::make_shared<home::HubDataGuest>();
  data->ModeType = home::HubModeType::GuestMode;
  for (int type = 1; type <= 22; ++type) {
    data->UnlockedInteract.insert(home::HubDataUtil::ToElementId(static_cast<Type>(type)));
  }
  for (int i = 0; i < 8; ++i) {
    const int id = i + 1;
    const auto& [furniture, place] = places[i];
    auto athlete = std::make_shared<roster::AthleteInfo>();
    athlete->Id = id;
    athlete->BasicInfo.ModelId = models[i];
    data->AthleteInfoDict[id] = athlete;
    data->AthleteLayout.insert(id);
    data->AthletePlayDict[id] = {id, place, home::HubDataUtil::ToElementId(furniture)};
  }
  return data;
}

// A game with its own local server that is about to load the home.
struct Game {
  Game() {
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(server.GetHttpUrl()));
    app::AcceptTerms();
    engine::Scene::Instance().Load("First");
    const ui::SceneMag& scenes = ui::SceneMag::Instance();
    // Ends as soon as a scene is present or loading, so that main can time the opening from its
    // start. The pause leaves time to other threads, such as the server's.
    while (!scenes.GetCurrent() && !scenes.IsLoading()) {
      engine.RunFrame(Frame);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
  }

  // At least this many athletes must be due to appear, because nothing else ends the loop.
  void Await(std::size_t models) {
    while (CountModels() < models) engine.RunFrame(Frame);
  }
  // Fills the home with eight athletes, waits for them, and closes the dialogs that cover them.
  void FillHome() {
    // Waiting for eight works because the callers have waited for only three so far.
    core::Bus().Publish(home::EventHubReload{MakeFullHome()});
    Await(8);
    // Nobody looks at the next 360 frames, or 6 s of game time, so they are not drawn. Drawing
    // must be on again afterwards, because the fragments and draw calls are counted later.
    engine::SetIsDrawing(false);
    for (int i = 0; i < 300; ++i) engine.RunFrame(Frame);
    core::Dialog<>::CloseAllDialogs();  // those that open by themselves
    for (int i = 0; i < 60; ++i) engine.RunFrame(Frame);
    engine::SetIsDrawing(true);
  }

  // The order of these members matters. The folder exists before the server asks for its data
  // folder, and all three exist before the constructor's body runs. They are destroyed in reverse,
  // so the engine goes while the server is still there.
  const app::TemporaryHome folder;
  const server::LocalServer server{{.dataFolder = engine::Device::GetDataFolder() / "server",
                                    .seed = 1,
                                    .welcome = &app::MakeSamplePlayer}};
  engine::Engine engine{engine::MakeOffscreenHost({1080, 1920})};
};

// Waits for the home's first three athletes before it replaces them, so that the home is already
// open when the reload is published.
struct FullHome : Game {
  FullHome() {
    Await(3);
    FillHome();
  }
};

}  // namespace

int main() {
  constexpr double MaxSeconds = 0.004, MaxOpening = 0.4, MaxReturnFrame = 0.012;
  constexpr int Frames = 600;
  setenv("ALSOFT_DRIVERS", "null", 1);
  // Must precede both GALLIUM_NOOP and Game. The child inherits the environment and would
  // otherwise draw no fragments to count, and fork copies only the calling thread, so no engine or
  // server may be running yet.
  bench::ReportOverdraw<FullHome>("overdraw of the home, fragments per pixel", 5);
  setenv("GALLIUM_NOOP", "1", 1);  // the driver accepts all calls but draws nothing
  Game game;
  engine::Engine& engine = game.engine;
  double opening = 0, longest = 0;
  // Does the same as Await(3), but adds up the time of each frame. What the constructor of Game
  // has done is not included.
  while (CountModels() < 3) {
    const double frame = RunFrame(engine);
    opening += frame;
    longest = std::max(longest, frame);
  }
  bench::Report("time until the home is open, s", opening, MaxOpening);
  fmt::print("  longest frame until then: {:.3f} s\n", longest);

  // Returns to the home, as after a race.
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_Camp);
  longest = 0;
  for (int i = 0; i < 300; ++i) longest = std::max(longest, RunFrame(engine));
  bench::Report("longest frame while the game returns home, ms", longest * 1000,
                MaxReturnFrame * 1000);
  const double click = GetProcessorTime();
  ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::Shop);
  // The click is handled outside a frame, so its time is added to that of the next frame: 5 ms and
  // 9 ms count as one delay of 14 ms. The limit is one frame, about 16.7 ms.
  longest = GetProcessorTime() - click + RunFrame(engine);
  for (int i = 0; i < 60; ++i) longest = std::max(longest, RunFrame(engine));
  bench::Report("longest frame while the shop opens, ms", longest * 1000, 1000 * Frame);
  ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::Pvp);

  game.FillHome();
  std::vector<double> seconds;
  std::vector<std::size_t> allocations;
  for (int i = 0; i < Frames; ++i) {
    const std::size_t before = bench::threadAllocations;
    seconds.push_back(RunFrame(engine));
    allocations.push_back(bench::threadAllocations - before);
  }
  std::ranges::sort(seconds);
  std::ranges::sort(allocations);
  bench::Report("frame at home, median, ms", seconds[Frames / 2] * 1000, MaxSeconds * 1000);
  // Index 594 of the sorted 600, so at most five frames may take longer than the limit.
  bench::Report("frame at home, 99th percentile, ms", seconds[Frames * 99 / 100] * 1000,
                MaxSeconds * 1000);
  bench::Report("allocations per frame at home, median",
                static_cast<double>(allocations[Frames / 2]), 0);
  // Returns the average, because the number varies: whenever an object comes to rest, the shadows
  // of all resting objects are drawn again.
  const auto countDrawCalls = [&] {
    constexpr int Count = 300;
    // Discards the calls counted so far, so that the second call returns those of the 300 frames
    // alone.
    engine::TakeDrawCalls();
    for (int i = 0; i < Count; ++i) engine.RunFrame(Frame);
    return static_cast<double>(engine::TakeDrawCalls()) / Count;
  };
  bench::Report("draw calls per frame at home", countDrawCalls(), 100);
  core::OpenNamed("MenuDialog");
  // Gives the dialog one second of game time to open before the count begins.
  for (int i = 0; i < 60; ++i) engine.RunFrame(Frame);
  bench::Report("draw calls per frame of a screen that covers it", countDrawCalls(), 35);
  core::CloseNamed("MenuDialog");

  const double start = GetProcessorTime();
  // Times only what runs before StartTask returns. Whatever the task does later is not included.
  engine::StartTask(engine::WalkSurface::Current()->Build());
  bench::Report("start of rebuilding the walk surface, ms", (GetProcessorTime() - start) * 1000,
                1000 * Frame);
  return bench::isWithinLimits ? 0 : 1;
}
