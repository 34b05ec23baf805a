#pragma once

#include <functional>

namespace racer::launch {

// What the launch asks of features that stand above it. Each makes its own at start-up and names it
// as the instance; while there is none the launch goes on without.
template <class T>
class Neighbour {
 public:
  static T* Instance() { return static_cast<T*>(instance); }

 protected:
  Neighbour() { instance = this; }
  virtual ~Neighbour() {
    if (instance == this) instance = nullptr;
  }

 private:
  static inline Neighbour* instance = nullptr;
};

// The race that is being matched, run or ended.
class RaceFlow : public Neighbour<RaceFlow> {
 public:
  virtual void Enter() = 0;  // the player wants to race
  virtual bool InProgress() const = 0;
  // Once a frame, after the main socket: the race's own socket.
  virtual void Pump() = 0;
  virtual void Dispose() = 0;
  // A race that an earlier run left unfinished.
  virtual bool CanRestore() const = 0;
  virtual void DoRestore() = 0;
};

enum class LaunchGuide { PrivacyPolicy = 1, FirstTimeGaming = 2 };

// The tutorial.
class GuideTrigger : public Neighbour<GuideTrigger> {
 public:
  // False when the guide does not start; else the action runs when its step is done.
  virtual bool Trigger(LaunchGuide type, int step, std::function<void()> complete) = 0;
};

}  // namespace racer::launch
