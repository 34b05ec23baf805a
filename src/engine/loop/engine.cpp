/*
 * Creates the registered systems, drives them and the scene through the phases of each frame, and
 * takes them down in reverse order. Systems and start-up actions are registered before an engine
 * exists, in lists that belong to the process. Run measures real time and calls RunFrame, which
 * advances the clocks, pumps the host's events and then runs the phases in a fixed order. Other
 * threads hand over work through Post, and the frame picks it up before its update phase.
 */
#include "engine/loop/engine.h"

#include <thread>

#include "engine/base/failure.h"
#include "engine/loop/time.h"
#include "engine/scene/scene.h"

namespace racer::engine {
namespace {

constexpr int MaxFixedSteps = 5;
// Seconds. A longer frame, such as after a pause, is treated as this long, so that nothing jumps.
constexpr double LongestFrame = 0.3333333;

// A static inside a function exists from its first use. Registrations run during static
// initialization, whose order across source files is not fixed.
std::vector<SystemType>& SystemTypes() {
  static std::vector<SystemType> types;
  return types;
}

std::vector<void (*)()>& StartupActions() {
  static std::vector<void (*)()> actions;
  return actions;
}

struct PostQueue {
  std::mutex mutex;
  std::vector<std::function<void()>> actions;
};
PostQueue& Posted() {
  // Never deleted, so that threads that are still running while the process exits can post.
  static PostQueue* box = new PostQueue();
  return *box;
}

Engine* current = nullptr;

}  // namespace

bool RegisterSystem(SystemType type) {
  SystemTypes().push_back(std::move(type));
  return true;
}

bool RunAtStartup(void (*action)()) {
  StartupActions().push_back(action);
  return true;
}

Engine& Engine::Instance() {
  if (!current) throw MissingObject("no engine runs");
  return *current;
}
bool Engine::Exists() { return current; }

Engine::Engine(std::unique_ptr<Host> usedHost)
    : host(std::move(usedHost)), phases(static_cast<std::size_t>(Phase::Count)) {
  // Set first, so that systems can already reach the engine while they are created and started.
  current = this;
  for (const SystemType& type : SystemTypes()) {
    System* system = systems.emplace_back(type.make()).get();
    for (Phase phase : type.phases) phases[static_cast<std::size_t>(phase)].push_back(system);
  }
  for (const auto& system : systems) Guard("system start", [&] { system->OnStart(); });
  // Leaves an empty list behind, so a second engine in the process does not repeat the actions.
  for (auto* action : std::exchange(StartupActions(), {})) Guard("start-up", action);
}

Engine::~Engine() {
  Scene::Instance().Clear();
  for (auto system = systems.rbegin(); system != systems.rend(); ++system) {
    Guard("system stop", [&] { (*system)->OnStop(); });
  }
  while (!systems.empty()) systems.pop_back();
  FreeDestroyedObjects();
  Posted().actions.clear();
  // Time outlives the engine, and a leftover scale of 0 would freeze the next one.
  Time::scale = 1;
  current = nullptr;
}

void Engine::Post(std::function<void()> action) {
  const std::lock_guard lock(Posted().mutex);
  Posted().actions.push_back(std::move(action));
}

void Engine::RunPosted() {
  std::vector<std::function<void()>> actions;
  {
    const std::lock_guard lock(Posted().mutex);
    // Takes the actions out and runs them without the lock, so that an action can post another,
    // which runs in the next frame.
    actions.swap(Posted().actions);
  }
  for (const auto& action : actions) Guard("posted action", action);
}

void Engine::RunPhase(Phase phase) {
  for (System* system : phases[static_cast<std::size_t>(phase)]) {
    Guard("system", [&] { system->OnPhase(phase); });
  }
}

void Engine::RunFixedSteps(double seconds) {
  if (Time::scale == 0) return;
  // With 0.01 left over and a frame of 0.035, the sum of 0.045 gives two steps. The remaining
  // 0.005 makes a fraction of 0.25.
  fixedRemainder += seconds * Time::scale;
  const float frameDelta = std::exchange(Time::delta, Time::FixedStep);
  // The tolerance lets a step run that rounding has left a hair short.
  for (int steps = 0; fixedRemainder >= Time::FixedStep - 1e-9; ++steps) {
    if (steps == MaxFixedSteps) {
      // Drops the time that is still owed, so that slow physics steps cannot pile up ever more
      // steps.
      fixedRemainder = 0;
      break;
    }
    fixedRemainder -= Time::FixedStep;
    RunPhase(Phase::Fixed);
    Scene::Instance().RunFixedUpdates();
  }
  Time::delta = frameDelta;
  Time::fixedFraction =
      std::clamp(static_cast<float>(fixedRemainder / Time::FixedStep), 0.0f, 1.0f);
}

void Engine::RunFrame(double seconds) {
  Scene& scene = Scene::Instance();
  const double length = std::min(seconds, LongestFrame);
  ++Time::frame;
  Time::unscaledDelta = static_cast<float>(length);
  Time::delta = Time::unscaledDelta * Time::scale;
  Time::now += Time::delta;
  Time::unscaledNow += length;

  host->PumpEvents();
  RunPhase(Phase::Input);
  scene.BeginFrame();
  RunPhase(Phase::Pointer);
  RunFixedSteps(length);
  RunPhase(Phase::First);
  scene.RunFirstFrames();
  RunPosted();
  RunPhase(Phase::Update);
  scene.RunUpdates();
  RunPhase(Phase::Routines);
  RunPhase(Phase::Tweens);
  RunPhase(Phase::Animation);
  RunPhase(Phase::Late);
  scene.RunLateUpdates();
  RunPhase(Phase::Layout);
  RunPhase(Phase::Render);
  host->Present();
  RunPhase(Phase::EndOfFrame);
  scene.EndFrame();
  FreeDestroyedObjects();
}

void Engine::Pause() {
  if (std::exchange(isPaused, true)) return;
  Paused.Raise();
}

void Engine::Resume() {
  if (!std::exchange(isPaused, false)) return;
  Resumed.Raise();
}

void Engine::Run() {
  double last = Time::SinceStart();
  while (!isQuitting) {
    const double start = Time::SinceStart();
    if (isPaused) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      host->PumpEvents();
      // Keeps the pause out of the next frame's length.
      last = Time::SinceStart();
      continue;
    }
    RunFrame(start - last);
    last = start;
    // At 60 frames per second, a frame that took 6 ms is followed by about 10.7 ms of sleep.
    const double rest = 1.0 / targetFrameRate - (Time::SinceStart() - start);
    if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
  }
  // Raises nothing if the engine is already paused.
  Pause();
  Quitting.Raise();
}

}  // namespace racer::engine
