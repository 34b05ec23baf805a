#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/host/host.h"
#include "engine/loop/system.h"

namespace racer::engine {

// The running engine: a host, the systems and the frame. The program makes one and calls Run; a
// test makes one for each case and steps it with RunFrame.
class Engine {
 public:
  explicit Engine(std::unique_ptr<Host> host);
  ~Engine();
  Engine(const Engine&) = delete;
  Engine& operator=(const Engine&) = delete;
  static Engine& Instance();
  static bool Exists();

  Host& GetHost() { return *host; }

  // Frames at the display's pace until Quit.
  void Run();
  // One whole frame that lasts the given real seconds.
  void RunFrame(double seconds);
  // Ends Run after this frame; a pause comes first.
  void Quit() { isQuitting = true; }
  bool IsQuitting() const { return isQuitting; }

  // The application went to the background (minimised, suspended) or came back; not raised for a
  // lost focus. The host calls Pause and Resume; while paused no frames run.
  void Pause();
  void Resume();
  bool IsPaused() const { return isPaused; }
  Event<> Paused, Resumed, Quitting;

  // Frames a second that Run aims at.
  void SetTargetFrameRate(int value) { targetFrameRate = value; }
  // 0 is low, 2 is high: shadows, resolution and effects follow it.
  int GetQualityLevel() const { return qualityLevel; }
  void SetQualityLevel(int value) { qualityLevel = value; }

  // Hands work to the main thread; it runs at the start of the next update phase, in order. From
  // any thread.
  static void Post(std::function<void()> action);

 private:
  void RunPhase(Phase phase);
  void RunFixedSteps(double seconds);
  void RunPosted();

  std::unique_ptr<Host> host;
  std::vector<std::unique_ptr<System>> systems;
  std::vector<std::vector<System*>> phases;
  double fixedRest = 0;
  bool isQuitting = false, isPaused = false;
  int targetFrameRate = 60, qualityLevel = 2;
};

// Runs once a process, when the first engine has started and before any scene object exists:
//   static const bool registered = RunAtStartup(&Context::OnInitialize);
bool RunAtStartup(void (*action)());

}  // namespace racer::engine
