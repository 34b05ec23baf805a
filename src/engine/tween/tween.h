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

// Restart begins each loop anew, BackAndForth runs every second one backwards, Incremental goes on
// from where the last loop ended (not for sequences).
enum class LoopType { Restart, BackAndForth, Incremental };
BOOST_DESCRIBE_ENUM(LoopType, Restart, BackAndForth, Incremental)
inline constexpr int Endless = -1;

// What a tween moves: an object, through its transform. Give the component at hand: *icon, *this.
struct TweenTarget {
  TweenTarget(SceneObject& object);
  TweenTarget(Component& component);
  Object& target;
  SceneObject& object;
};

namespace detail {

// Notes where it starts when its time begins, then goes to fractions of the way, which easings may
// take below 0 and above 1. `loops` whole ways lie behind it when the loops are incremental.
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

// The handle of a running animation: it moves a value to an end over some seconds. Handles can be
// copied, kept and dropped at will; a default one names nothing, and all calls on it do nothing.
//
//   Tween::Scale(*icon, 1.2f, 0.2f).SetEase(Ease::OutBack).OnComplete([this] { Shine(); });
//
// Each starts by itself in the next tween phase, from the value found there. Starting one does not
// stop an older one on the same target. It ends silently when its target is destroyed, but runs on
// while the target is inactive.
class Tween {
 public:
  // Positions: in the world, in the parent's space, and of interface elements seen from their
  // anchors.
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
  // Along cubic Bézier curves through the world, at even speed: two control points and an end for
  // each curve.
  static Tween MoveAlong(TweenTarget target, std::vector<Vector3> points, float seconds);

  // Rotations in degrees. These two turn the shorter way …
  static Tween Rotate(TweenTarget target, Vector3 degrees, float seconds);
  static Tween LocalRotate(TweenTarget target, Vector3 degrees, float seconds);
  // … this one goes through the angles as written, so 720 is two turns …
  static Tween LocalSpin(TweenTarget target, Vector3 degrees, float seconds);
  // … and this one turns by as much about the axes of the world.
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

  // Opacity alone, or the whole colour: of images, shapes and texts of the interface, of everything
  // in a canvas group, of sprites in the world, and of all that wear a material.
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

  // A blow: out by `punch` and back, swinging about `vibrato` times a second; the elasticity, 0 to
  // 1, is how far it swings through to the other side. Ends where it began.
  static Tween PunchScale(TweenTarget target, Vector3 punch, float seconds, int vibrato = 10,
                          float elasticity = 1);
  static Tween PunchPosition(TweenTarget target, Vector3 punch, float seconds, int vibrato = 10,
                             float elasticity = 1);
  // Trembles by up to `strength` on each axis (units or degrees), `vibrato` times a second. The
  // randomness, in degrees, is how much each throw may leave the line of the last one.
  static Tween ShakePosition(TweenTarget target, Vector3 strength, float seconds, int vibrato = 10,
                             float randomness = 90, bool fadesOut = true);
  static Tween ShakeRotation(TweenTarget target, Vector3 strength, float seconds, int vibrato = 10,
                             float randomness = 90, bool fadesOut = true);

  // Any value: numbers, vectors, colours. The tween ends with the owner, so both functions may use
  // it.
  //   Tween::To(*this, [this] { return volume; }, [this](float v) { SetVolume(v); }, 0.0f, 3);
  template <class Get, class Set, class T = std::decay_t<std::invoke_result_t<Get>>>
  static Tween To(Tracked& owner, Get get, Set set, std::type_identity_t<T> to, float seconds) {
    using Motion = detail::ValueMotion<T, Get, Set>;
    return Start(&owner, std::make_unique<Motion>(std::move(get), std::move(set), to), seconds);
  }
  // A value that only this tween knows, such as a number that counts up in a text; a whole number
  // goes in whole steps.
  template <class T, class Set>
  static Tween Run(Tracked& owner, T from, T to, float seconds, Set set) {
    return To(
        owner, [from] { return from; }, std::move(set), to, seconds);
  }

  // All running tweens of a component, or of an object and any of its components. What runs inside
  // a sequence belongs to the sequence's owner instead.
  static void KillAll(const Object& target, bool complete = false);
  // Puts the target back to where its tweens found it, before their delays, and kills them.
  static void RewindAll(const Object& target);

  Tween() = default;

  // Tests whether it is still there: not finished, killed, or ended with its target.
  explicit operator bool() const;
  bool IsPlaying() const;  // there, not paused and not at its end; also during its delay
  float GetLoopDuration() const;
  float GetDuration() const;  // of all loops, without the delay; infinity when endless
  float GetElapsed() const;   // of that duration
  int GetCompletedLoops() const;

  // Quadratic out where none is set. A sequence has none: its parts do.
  Tween& SetEase(Ease ease, float overshoot = DefaultOvershoot);
  Tween& SetEase(const Curve& curve);
  Tween& SetDelay(float seconds);
  Tween& SetLoops(int count, LoopType type = LoopType::Restart);
  Tween& SetTimeScale(float value);
  // Runs on real time, also while the game's time stands still.
  Tween& SetUnscaled(bool value = true);

  // One slot each: a later action replaces the earlier one. Complete runs when the end is reached,
  // Kill whenever it ends, completed or not.
  Tween& OnComplete(std::function<void()> action);
  Tween& OnKill(std::function<void()> action);

  Tween& Pause();
  Tween& Play();
  // Back to the start value and before the delay, paused; no callback runs.
  Tween& Rewind();
  // The same, and plays again; also from inside its own callbacks.
  Tween& Restart();
  // Jumps to the end and runs the completion action; an endless one stays as it is. The callbacks
  // inside a sequence that were still to come run only on request.
  void Complete(bool withInnerCallbacks = false);
  // Stops where it is: the kill action runs, the completion action does not, unless it is to be
  // completed first.
  void Kill(bool complete = false);

  // For sequences. Append starts at the end, Join together with what was last appended, Insert at a
  // time. Also while the sequence runs or waits for its start. Tweens put into a sequence are run
  // by it alone.
  Tween& Append(Tween tween);
  Tween& Join(Tween tween);
  Tween& Insert(float time, Tween tween);
  Tween& AppendInterval(float seconds);
  Tween& AppendCallback(std::function<void()> action);
  Tween& InsertCallback(float time, std::function<void()> action);

  // co_await tween: until it completes or is killed; never fails.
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
// An empty one completes in the next tween phase. It ends silently with its owner, or without one
// when all that it moves is destroyed; give an owner when callbacks use it. Callbacks run on the
// way forward only.
Tween Sequence();
Tween Sequence(Tracked& owner);

// Calls once after some game seconds, like a sequence of an interval and a callback.
Tween DelayedCall(Tracked& owner, float seconds, std::function<void()> action);

}  // namespace racer::engine
