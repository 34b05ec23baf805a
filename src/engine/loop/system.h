#pragma once

#include <cstdint>
#include <initializer_list>
#include <vector>

namespace racer::engine {

// The phases of a frame, in their order. The scene's component hooks run inside First, Fixed,
// Update and Late, after the systems of the same phase.
enum class Phase {
  Input,    // platform events and the state of pointers
  Pointer,  // pointer events to the interface
  Fixed,    // 0 to 5 times: a physics step and its contacts
  First,
  Update,
  Routines,  // tasks that have finished waiting, and timers
  Tweens,
  Animation,
  Late,
  Layout,
  Render,
  EndOfFrame,
  Count
};

// A part of the engine that runs in certain phases of each frame, such as tweens or physics. It is
// created and destroyed with the engine, so each test starts with a new one. Access it through
// SystemOf::Instance.
class System {
 public:
  virtual ~System() = default;
  // Called when all systems exist.
  virtual void OnStart() {}
  virtual void OnPhase(Phase phase) = 0;
  // Called after the scene has been cleared.
  virtual void OnStop() {}
};

template <class T>
class SystemOf : public System {
 public:
  // Valid only while an engine exists.
  static T& Instance() { return *static_cast<T*>(instance); }
  static bool Exists() { return instance; }

 protected:
  SystemOf() { instance = this; }
  ~SystemOf() override { instance = nullptr; }

 private:
  static inline SystemOf* instance = nullptr;
};

struct SystemType {
  System* (*make)();
  std::vector<Phase> phases;
};
bool RegisterSystem(SystemType type);

// Registers a system in its .cpp: RACER_SYSTEM(TweenSystem, Phase::Tweens);
#define RACER_SYSTEM(Class, ...)                                                          \
  [[maybe_unused]] static const bool registered##Class = ::racer::engine::RegisterSystem( \
      {[]() -> ::racer::engine::System* { return new Class(); }, {__VA_ARGS__}})

}  // namespace racer::engine
