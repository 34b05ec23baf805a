#pragma once

#include <cmath>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/math.h"
#include "engine/task/waits.h"
#include "engine/tween/ease.h"

namespace racer::engine {

class AudioSource;
class Camera;
class CanvasGroup;
class Component;
class Curve;
class Graphic;
class Image;
class LayoutElement;
class Light;
class Material;
class SceneObject;
class SpriteRenderer;
class Trail;
class TweenNode;

// Restart starts each loop from the beginning, BackAndForth plays every second one backwards, and
// Incremental continues where the last loop ended (not for sequences).
enum class LoopType { Restart, BackAndForth, Incremental };
BOOST_DESCRIBE_ENUM(LoopType, Restart, BackAndForth, Incremental)
inline constexpr int Endless = -1;

// The object that a tween moves. Pass any of its components: *icon, *this.
struct TweenTarget {
  TweenTarget(SceneObject& object);
  TweenTarget(Component& component);
  Object& target;
  SceneObject& object;
};

namespace detail {

// Changes the value that a tween animates. Begin stores the start value. Apply moves to a fraction
// of the way, which some easings take below 0 or above 1. `loops` is the number of completed
// incremental loops.
class Motion {
 public:
  virtual ~Motion() = default;
  virtual void Begin() = 0;
  virtual void Apply(float fraction, int loops) = 0;
};

template <class T>
T Between(const T& from, const T& to, float fraction) {
  if (fraction == 0) return from;
  if (fraction == 1) return to;
  if constexpr (std::is_integral_v<T>) {
    return from + static_cast<T>(std::llround(static_cast<double>(to - from) * fraction));
  } else {
    return from + (to - from) * fraction;
  }
}
inline Color Between(const Color& from, const Color& to, float fraction) {
  return {Between(from.r, to.r, fraction), Between(from.g, to.g, fraction),
          Between(from.b, to.b, fraction), Between(from.a, to.a, fraction)};
}

template <class T, class Get, class Set>
class ValueMotion final : public Motion {
 public:
  ValueMotion(Get get, Set set, T to) : to(to), get(std::move(get)), set(std::move(set)) {}
  void Begin() override { from = get(); }
  void Apply(float fraction, int loops) override {
    T value = Between(from, to, fraction);
    if constexpr (!std::is_same_v<T, Color>) {
      if (loops > 0) value += (to - from) * static_cast<T>(loops);
    }
    set(value);
  }

 private:
  T from{}, to;
  Get get;
  Set set;
};

}  // namespace detail

// A handle to an animation that moves a value to an end over some seconds. Handles can be copied,
// kept and dropped at will. Calls on a default-constructed Tween do nothing.
//
//   Tween::Scale(*icon, 1.2f, 0.2f).SetEase(Ease::OutBack).OnComplete([this] { Shine(); });
//
// A tween starts by itself in the next tween phase, from the value at that time. It does not stop
// older tweens on the same target. It ends silently when its target is destroyed, but continues
// while the target is inactive.
class Tween {
 public:
  // Positions are in world space (Move), in the parent's space (LocalMove), or relative to the
  // anchors of an interface element (AnchoredMove).
  static Tween Move(TweenTarget target, Vector3 to, float seconds);
  static Tween MoveX(TweenTarget target, float to, float seconds);
  static Tween MoveY(TweenTarget target, float to, float seconds);
  static Tween MoveZ(TweenTarget target, float to, float seconds);
  static Tween LocalMove(TweenTarget target, Vector3 to, float seconds);
  static Tween LocalMoveX(TweenTarget target, float to, float seconds);
  static Tween LocalMoveY(TweenTarget target, float to, float seconds);
  static Tween AnchoredMove(TweenTarget target, Vector2 to, float seconds);
  static Tween AnchoredMoveX(TweenTarget target, float to, float seconds);
  static Tween AnchoredMoveY(TweenTarget target, float to, float seconds);
  // Moves along cubic Bézier curves in world space, at constant speed except for the easing. Each
  // curve needs two control points and an end.
  static Tween MoveAlong(TweenTarget target, std::vector<Vector3> points, float seconds);

  // Angles are in degrees. Rotate and LocalRotate turn the shorter way.
  static Tween Rotate(TweenTarget target, Vector3 degrees, float seconds);
  static Tween LocalRotate(TweenTarget target, Vector3 degrees, float seconds);
  // Passes through all angles, so 720 means two turns.
  static Tween LocalRotateThrough(TweenTarget target, Vector3 degrees, float seconds);
  // Turns by these angles about the axes of the world.
  static Tween RotateBy(TweenTarget target, Vector3 degrees, float seconds);

  static Tween Scale(TweenTarget target, float to, float seconds);
  static Tween Scale(TweenTarget target, Vector3 to, float seconds);
  static Tween ScaleX(TweenTarget target, float to, float seconds);
  static Tween ScaleY(TweenTarget target, float to, float seconds);
  static Tween Size(TweenTarget target, Vector2 to, float seconds);
  static Tween Width(TweenTarget target, float to, float seconds);
  static Tween Height(TweenTarget target, float to, float seconds);

  static Tween FlexibleWidth(LayoutElement& element, float to, float seconds);
  static Tween PreferredHeight(LayoutElement& element, float to, float seconds);

  // Fade changes only the opacity, Tint the whole color: of interface elements, canvas groups,
  // sprites in the world, or everything that uses a material.
  static Tween Fade(Graphic& graphic, float alpha, float seconds);
  static Tween Fade(CanvasGroup& group, float alpha, float seconds);
  static Tween Fade(SpriteRenderer& sprite, float alpha, float seconds);
  static Tween Fade(Material& material, float alpha, float seconds);
  static Tween Tint(Graphic& graphic, const Color& to, float seconds);
  static Tween Tint(SpriteRenderer& sprite, const Color& to, float seconds);
  static Tween Tint(Material& material, const Color& to, float seconds);
  static Tween FillAmount(Image& image, float to, float seconds);

  static Tween Intensity(Light& light, float to, float seconds);
  static Tween TrailTime(Trail& trail, float to, float seconds);
  static Tween Volume(AudioSource& source, float to, float seconds);
  static Tween FieldOfView(Camera& camera, float to, float seconds);
  static Tween OrthographicSize(Camera& camera, float to, float seconds);

  // Moves out by `punch` and swings back, about `vibrato` times per second. `elasticity`, from 0 to
  // 1, is how far it swings to the other side.
  static Tween PunchScale(TweenTarget target, Vector3 punch, float seconds, int vibrato = 10,
                          float elasticity = 1);
  static Tween PunchPosition(TweenTarget target, Vector3 punch, float seconds, int vibrato = 10,
                             float elasticity = 1);
  // Shakes by up to `strength` on each axis (units or degrees), `vibrato` times per second. Each
  // swing may deviate from the last one's direction by `randomness` degrees.
  static Tween ShakePosition(TweenTarget target, Vector3 strength, float seconds, int vibrato = 10,
                             float randomness = 90, bool fadesOut = true);
  static Tween ShakeRotation(TweenTarget target, Vector3 strength, float seconds, int vibrato = 10,
                             float randomness = 90, bool fadesOut = true);

  // Animates any value: numbers, vectors, colors. The tween ends with the owner, so `get` and `set`
  // may use the owner.
  //   Tween::To(*this, [this] { return volume; }, [this](float v) { SetVolume(v); }, 0.0f, 3);
  template <class Get, class Set, class T = std::decay_t<std::invoke_result_t<Get>>>
  static Tween To(Tracked& owner, Get get, Set set, std::type_identity_t<T> to, float seconds) {
    using Motion = detail::ValueMotion<T, Get, Set>;
    return Start(&owner, std::make_unique<Motion>(std::move(get), std::move(set), to), seconds);
  }
  // Animates a value that is stored nowhere else, such as a number that counts up in a text.
  // Integers change in whole steps.
  template <class T, class Set>
  static Tween Run(Tracked& owner, T from, T to, float seconds, Set set) {
    return To(
        owner, [from] { return from; }, std::move(set), to, seconds);
  }

  // Kills all tweens of a component, or of an object and all its components. A tween inside a
  // sequence belongs to the sequence's owner.
  static void KillAll(const Object& target, bool complete = false);
  // Resets the target to the state before its tweens, and kills them.
  static void RewindAll(const Object& target);

  Tween() = default;

  // False once the tween has completed, was killed, or has lost its target.
  explicit operator bool() const;
  bool IsPlaying() const;  // false while paused and at the end; true during the delay
  float GetLoopDuration() const;
  float GetDuration() const;  // of all loops, without the delay; infinity when endless
  float GetElapsed() const;   // how much of GetDuration has passed
  int GetCompletedLoops() const;

  // The default is OutQuad. Has no effect on a sequence; set the easing of its parts instead.
  Tween& SetEase(Ease ease, float overshoot = DefaultOvershoot);
  Tween& SetEase(const Curve& curve);
  Tween& SetDelay(float seconds);
  Tween& SetLoops(int count, LoopType type = LoopType::Restart);
  Tween& SetTimeScale(float value);
  // Runs on real time, even while game time is stopped.
  Tween& SetUnscaled(bool value = true);

  // A later action replaces the earlier one. OnComplete runs at the end. OnKill runs whenever the
  // tween ends, also after OnComplete, but not if its target was destroyed.
  Tween& OnComplete(std::function<void()> action);
  Tween& OnKill(std::function<void()> action);

  Tween& Pause();
  Tween& Play();
  // Returns to the start, before the delay, and pauses. Runs no callbacks.
  Tween& Rewind();
  // Rewinds and plays again. Can be called from the tween's own callbacks.
  Tween& Restart();
  // Jumps to the end and runs OnComplete. Does nothing if the tween is endless. In a sequence, the
  // callbacks on the way run only if `withInnerCallbacks` is true.
  void Complete(bool withInnerCallbacks = false);
  // Stops at the current value and runs OnKill. With `complete`, completes first.
  void Kill(bool complete = false);

  // For sequences, even running ones. Append adds a tween at the end, Join at the start of the
  // tween that was added last, Insert at a given time. After that, only the sequence controls the
  // tween.
  Tween& Append(Tween tween);
  Tween& Join(Tween tween);
  Tween& Insert(float time, Tween tween);
  Tween& AppendInterval(float seconds);
  Tween& AppendCallback(std::function<void()> action);
  Tween& InsertCallback(float time, std::function<void()> action);

  // Waits until the tween completes or is killed. Never throws.
  auto operator co_await() const { return Awaiter(node); }

 private:
  friend Tween Sequence();
  friend Tween Sequence(Tracked& owner);
  struct Awaiter : private detail::Wait {
    explicit Awaiter(std::shared_ptr<const TweenNode> node);
    bool await_ready() const { return !node; }
    using Wait::await_resume;
    using Wait::await_suspend;
    std::shared_ptr<const TweenNode> node;
  };

  explicit Tween(std::shared_ptr<TweenNode> node) : node(std::move(node)) {}
  static Tween Start(Tracked* owner, std::unique_ptr<detail::Motion> motion, float seconds);
  bool CheckSequence() const;

  std::shared_ptr<TweenNode> node;
};

// Several tweens in one:
//   Sequence(*this).Append(Tween::Scale(*icon, 1.2f, 0.1f)).Append(Tween::Scale(*icon, 1, 0.1f));
// An empty sequence completes in the next tween phase. A sequence ends silently when its owner is
// destroyed or, without an owner, when everything that it moves is destroyed. If the callbacks use
// an object, pass it as the owner. Callbacks run only while the sequence plays forward.
Tween Sequence();
Tween Sequence(Tracked& owner);

// Calls the action once, after some game seconds.
Tween DelayedCall(Tracked& owner, float seconds, std::function<void()> action);

}  // namespace racer::engine
