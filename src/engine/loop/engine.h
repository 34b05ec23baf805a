#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/host/host.h"
#include "engine/loop/system.h"

namespace racer::engine {

// The running engine: a host, the systems and the frames. The program creates one and calls Run.
// Tests create one per case and advance it with RunFrame.
class Engine {
 public:
  explicit Engine(std::unique_ptr<Host> host);
  ~Engine();
  Engine(const Engine&) = delete;
  Engine& operator=(const Engine&) = delete;
  static Engine& Instance();
  static bool Exists();

  Host& GetHost() { return *host; }

  // Runs frames at the target frame rate until Quit.
  void Run();
  // Runs one frame that lasts the given number of real seconds.
  void RunFrame(double seconds);
  // Ends Run after this frame. Raises Paused, then Quitting.
  void Quit() { isQuitting = true; }
  bool IsQuitting() const { return isQuitting; }

  // Called by the host when the application goes to the background (minimized, suspended) or comes
  // back, but not when it only loses the focus. No frames run while paused.
  void Pause();
  void Resume();
  bool IsPaused() const { return isPaused; }
  Event<> Paused, Resumed, Quitting;

  // Frames per second that Run aims for.
  void SetTargetFrameRate(int value) { targetFrameRate = value; }
  // 0 is low, 2 is high. Determines shadows, resolution and effects.
  int GetQualityLevel() const { return qualityLevel; }
  void SetQualityLevel(int value) { qualityLevel = value; }

  // Runs the action on the main thread, in order, at the start of the next update phase. Callable
  // from any thread.
  static void Post(std::function<void()> action);

 private:
  void RunPhase(Phase phase);
  void RunFixedSteps(double seconds);
  void RunPosted();

  std::unique_ptr<Host> host;
  std::vector<std::unique_ptr<System>> systems;
  std::vector<std::vector<System*>> phases;
  double fixedRemainder = 0;
  bool isQuitting = false, isPaused = false;
  int targetFrameRate = 60, qualityLevel = 2;
};

// Runs once per process, after the first engine has started and before any scene object exists:
//   static const bool registered = RunAtStartup(&Context::OnInitialize);
bool RunAtStartup(void (*action)());

}  // namespace racer::engine
