/*
 * Builds motions that swing around a value or follow a curve. Punches and shakes first compute a
 * list of offsets, which OffsetMotion blends and adds to the value that it read in Begin.
 * PathMotion measures its curves in Begin and then turns a fraction of the length into a position.
 * Both need Begin before Apply, and both keep references to the transform, which must therefore
 * outlive their last step.
 */
#include "engine/math/random.h"
#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

// Motions through several points: punches, shakes and paths.
namespace racer::engine {
namespace {

// An offset from the rest value, reached at `time` (0 to 1). The last one is zero.
struct Throw {
  float time;
  Vector3 offset;
};

// Adds each offset to the same rest value, so errors do not build up. It ignores the loop count,
// so incremental loops swing around the same place too.
template <class Get, class Set>
class OffsetMotion final : public detail::Motion {
 public:
  OffsetMotion(std::vector<Throw> throws, Get get, Set set)
      : throws(std::move(throws)), get(std::move(get)), set(std::move(set)) {}
  void Begin() override { rest = get(); }
  void Apply(float fraction, int) override { set(rest, OffsetAt(fraction)); }

 private:
  Vector3 OffsetAt(float fraction) const {
    // Gives exactly zero at both ends, so the value returns to rest without rounding errors.
    if (fraction <= 0 || fraction >= 1) return Vector3(0);
    std::size_t next = 0;
    while (next + 1 < throws.size() && throws[next].time < fraction) ++next;
    const Throw from = next > 0 ? throws[next - 1] : Throw{0, Vector3(0)};
    // With throws at 1/6 and 1/2, a fraction of 1/3 is half of the way between them.
    const float local = (fraction - from.time) / (throws[next].time - from.time);
    // Slows down towards each throw, as a swing does before it turns.
    return detail::Between(from.offset, throws[next].offset, Evaluate(Ease::OutQuad, local));
  }

  std::vector<Throw> throws;
  Get get;
  Set set;
  std::decay_t<std::invoke_result_t<Get>> rest{};
};

// Ten per second over 0.5 seconds give 5. At least two are needed, because the last one is
// replaced by the return to rest.
int CountThrows(int vibrato, float seconds) {
  return std::max(2, static_cast<int>(static_cast<float>(vibrato) * seconds));
}

// Swings out, to the other side, and out again, ever weaker and slower.
std::vector<Throw> MakePunch(Vector3 punch, float seconds, int vibrato, float elasticity) {
  const int count = CountThrows(vibrato, seconds);
  std::vector<Throw> throws;
  for (int i = 0; i < count; ++i) {
    // Each interval is longer than the one before: three throws come at 1/6, 1/2 and 1.
    const float time =
        static_cast<float>((i + 1) * (i + 2)) / static_cast<float>(count * (count + 1));
    const float strength = 1 - static_cast<float>(i) / static_cast<float>(count);
    // Odd throws go to the other side, scaled by the elasticity. At 0 they only return to the rest
    // value.
    throws.push_back({time, punch * (i % 2 == 0 ? strength : -strength * Clamp01(elasticity))});
  }
  throws.back() = {1, Vector3(0)};
  return throws;
}

std::vector<Throw> MakeShake(Vector3 strength, float seconds, int vibrato, float randomness,
                             bool fadesOut) {
  const int count = CountThrows(vibrato, seconds);
  Random& random = Random::Shared();
  // The small addition lets a sample of zero be normalized too.
  Vector3 direction = Normalize(random.InsideUnitSphere() + Vector3(1e-3f, 0, 0));
  std::vector<Throw> throws;
  for (int i = 0; i < count; ++i) {
    const float time = static_cast<float>(i + 1) / static_cast<float>(count);
    // Multiplies by axis, so an axis with zero strength stays still. When fading, four throws have
    // the factors 0.75, 0.5, 0.25 and 0.
    throws.push_back({time, strength * direction * (fadesOut ? 1 - time : 1.0f)});
    const Vector3 turn = random.InsideUnitSphere() * randomness;
    // Turns to the opposite side, plus a random deviation. Without randomness, the shake stays on
    // one line.
    direction = FromEuler(turn) * -direction;
  }
  throws.back() = {1, Vector3(0)};
  return throws;
}

template <class Get, class Set>
std::unique_ptr<detail::Motion> Throwing(std::vector<Throw> throws, Get get, Set set) {
  return std::make_unique<OffsetMotion<Get, Set>>(std::move(throws), std::move(get),
                                                  std::move(set));
}

std::unique_ptr<detail::Motion> ThrowingPosition(Transform& transform, std::vector<Throw> throws) {
  return Throwing(
      std::move(throws), [&transform] { return transform.GetLocalPosition(); },
      [&transform](Vector3 rest, Vector3 offset) { transform.SetLocalPosition(rest + offset); });
}

// Follows a chain of cubic Bézier curves at a speed that depends on the distance, not on the
// spacing of the control points. The end of one curve is the start of the next, so two curves need
// 7 points, including the start.
class PathMotion final : public detail::Motion {
 public:
  PathMotion(Transform& transform, std::vector<Vector3> curves)
      : transform(transform), points(std::move(curves)) {
    // Holds the place of the start, which is only known in Begin.
    points.insert(points.begin(), Vector3(0));
  }

  void Begin() override {
    points[0] = transform.GetPosition();
    lengths = {0};
    Vector3 last = points[0];
    // Measures the path as short straight lines. Two curves give 20 of them and 21 entries in
    // `lengths`.
    for (int i = 1; i <= CountCurves() * SamplesPerCurve; ++i) {
      const Vector3 at = PointAt(static_cast<float>(i) / SamplesPerCurve);
      lengths.push_back(lengths.back() + glm::length(at - last));
      last = at;
    }
  }

  void Apply(float fraction, int) override {
    // The path has nothing beyond its ends, so easings that overshoot stop there.
    const float length = Clamp01(fraction) * lengths.back();
    // Leaves out the first entry, so that there is one before the result, and falls back to the
    // last entry if none is long enough.
    const auto next = std::lower_bound(lengths.begin() + 1, lengths.end() - 1, length);
    const float before = *(next - 1), step = *next - before;
    // With lengths 0, 2 and 6, a length of 3 gives sample 1 + 1/4 = 1.25. A step of zero, from
    // points in the same place, must not be divided by.
    const float sample = static_cast<float>(next - lengths.begin() - 1) +
                         (step > 0 ? std::min(1.0f, (length - before) / step) : 1.0f);
    transform.SetPosition(PointAt(sample / SamplesPerCurve));
  }

 private:
  static constexpr int SamplesPerCurve = 10;
  int CountCurves() const { return static_cast<int>(points.size()) / 3; }

  // The integer part selects the curve, the fraction the point on it.
  Vector3 PointAt(float way) const {
    // The end of the path is the end of the last curve, not the start of one after it.
    const int curve = std::min(static_cast<int>(way), CountCurves() - 1);
    const float t = way - static_cast<float>(curve), s = 1 - t;
    const Vector3* p = &points[static_cast<std::size_t>(curve) * 3];
    return p[0] * (s * s * s) + p[1] * (3 * s * s * t) + p[2] * (3 * s * t * t) +
           p[3] * (t * t * t);
  }

  Transform& transform;
  std::vector<Vector3> points;
  std::vector<float> lengths;  // of the path up to each sample
};

}  // namespace

Tween Tween::PunchScale(TweenTarget target, Vector3 punch, float seconds, int vibrato,
                        float elasticity) {
  Transform& transform = target.object.GetTransform();
  auto motion = Throwing(
      MakePunch(punch, seconds, vibrato, elasticity),
      [&transform] { return transform.GetLocalScale(); },
      [&transform](Vector3 rest, Vector3 offset) { transform.SetLocalScale(rest + offset); });
  // Linear, because the throws already have their own times and easing, which a second easing
  // would distort.
  return Start(&target.target, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::PunchPosition(TweenTarget target, Vector3 punch, float seconds, int vibrato,
                           float elasticity) {
  auto motion = ThrowingPosition(target.object.GetTransform(),
                                 MakePunch(punch, seconds, vibrato, elasticity));
  return Start(&target.target, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::ShakePosition(TweenTarget target, Vector3 strength, float seconds, int vibrato,
                           float randomness, bool fadesOut) {
  auto motion = ThrowingPosition(target.object.GetTransform(),
                                 MakeShake(strength, seconds, vibrato, randomness, fadesOut));
  return Start(&target.target, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::ShakeRotation(TweenTarget target, Vector3 strength, float seconds, int vibrato,
                           float randomness, bool fadesOut) {
  Transform& transform = target.object.GetTransform();
  auto motion = Throwing(
      MakeShake(strength, seconds, vibrato, randomness, fadesOut),
      [&transform] { return transform.GetLocalRotation(); },
      [&transform](const Quaternion& rest, Vector3 offset) {
        // Multiplied on the right, the offset turns around the object's own axes.
        transform.SetLocalRotation(offset == Vector3(0) ? rest : rest * FromEuler(offset));
      });
  return Start(&target.target, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::MoveAlong(TweenTarget target, std::vector<Vector3> points, float seconds) {
  // The start is not among the points: 6 points make two curves, 4 are rejected.
  if (points.empty() || points.size() % 3 != 0) {
    throw std::invalid_argument("a path needs two control points and an end for each curve");
  }
  return Start(&target.target,
               std::make_unique<PathMotion>(target.object.GetTransform(), std::move(points)),
               seconds);
}

}  // namespace racer::engine
