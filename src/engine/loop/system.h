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
  Routines,  // routines, timers, awaitables
  Tweens,
  Animation,
  Late,
  Layout,
  Render,
  EndOfFrame,
  Count
};

// A part of the engine that works in certain phases of each frame, such as tweens or physics. One
// is made with the engine and ends with it, so tests start with a fresh one. Reach it through
// Instance().
class System {
 public:
  virtual ~System() = default;
  // All systems exist by now.
  virtual void OnStart() {}
  virtual void OnPhase(Phase phase) = 0;
  // The scene is gone by now.
  virtual void OnStop() {}
};

template <class T>
class SystemOf : public System {
 public:
  // Only while an engine exists.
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

// Stands in the system's .cpp: RACER_SYSTEM(TweenSystem, Phase::Tweens);
#define RACER_SYSTEM(Class, ...)                                                          \
  [[maybe_unused]] static const bool registered##Class = ::racer::engine::RegisterSystem( \
      {[]() -> ::racer::engine::System* { return new Class(); }, {__VA_ARGS__}})

}  // namespace racer::engine
