#pragma once

#include <optional>

#include "engine/tween/curve.h"
#include "engine/tween/tween.h"

namespace racer::engine {

// The state behind a Tween, which moves a value or plays the parts of a sequence.
class TweenNode {
 public:
  TweenNode(Tracked* owner, std::unique_ptr<detail::Motion> motion, float seconds);

  // Settings, changed through the handle.
  float loopDuration, delay = 0, timeScale = 1, overshoot = DefaultOvershoot;
  Ease ease = DefaultEase;
  std::optional<Curve> curve;
  int loops = 1;
  LoopType loopType = LoopType::Restart;
  bool isUnscaled = false, isPlaying = true;
  std::function<void()> onComplete, onKill;

  bool IsAlive() const { return isAlive; }
  // True at the end and after a kill.
  const bool& IsOver() const { return isOver; }
  bool IsSequence() const { return !motion; }
  bool IsPart() const { return isPart; }
  bool IsFor(const Object& target) const;
  double GetDuration() const;
  float GetElapsed() const { return static_cast<float>(std::max(0.0, time)); }
  int GetCompletedLoops() const;

  void SetDelay(float seconds);
  void Advance(float seconds);
  // Jumps to the end. In a sequence, the callbacks on the way run only if `withInnerCallbacks` is
  // true.
  void Complete(bool withInnerCallbacks);
  // Ends the tween and its parts. Runs their onKill actions, unless `isSilent` is true because the
  // target is gone.
  void End(bool isSilent);
  void Rewind();
  // Frees the callbacks and everything that they hold. Must not be called while a callback is
  // running.
  void Release();

  // Returns the start of the part that was added last.
  float GetLastStart() const { return lastStart; }
  void Insert(float start, std::shared_ptr<TweenNode> tween);
  void InsertCallback(float start, std::function<void()> action);
  void AppendInterval(float seconds);

 private:
  // A tween or a callback with its time in a sequence.
  struct Part {
    enum class State { Ahead, Running, Passed };
    float start, end;
    std::shared_ptr<TweenNode> tween;
    std::function<void()> callback;
    State state = State::Ahead;
  };

  bool IsOrphaned() const;
  void Seek(double to, bool withInnerCallbacks);
  void ApplyMotion();
  void SeekParts(bool withCallbacks);
  void PassForward(float to, bool withCallbacks);
  void PassBackward(float to);
  void PassPart(Part& part, float to, bool withCallbacks);
  void Insert(Part part);
  void Finish();
  int GetLoopAt(double when) const;
  bool IsBackwards(int index) const { return loopType == LoopType::BackAndForth && index % 2 == 1; }

  Ref<Tracked> owner;
  bool hasOwner, isAlive = true, isOver = false, isPart = false, hasBegun = false;
  std::unique_ptr<detail::Motion> motion;
  std::vector<std::unique_ptr<Part>> parts;  // sorted by start
  double time = 0;                           // below 0 during the delay
  int loop = 0;                              // current loop of the parts; `head` is the time in it
  float head = 0;
  float lastStart = 0;
  // Grows each time the tween moves to another time or ends. If a callback moves or ends the tween,
  // the move that called it notices this and stops.
  std::uint32_t moves = 0;
};

}  // namespace racer::engine
