/*
 * Does the float arithmetic for rotations, interpolation and smoothing on top of glm. Angles enter
 * and leave in degrees and are turned into radians inside the functions. FromEuler and ToEuler
 * share one axis order, so a change to one needs the matching change in the other. The functions
 * keep no state; SmoothDamp leaves its speed with the caller, who has to pass the same variable on
 * the next call.
 */
#include "engine/math/math.h"

#include <algorithm>
#include <cmath>

namespace racer::engine {
namespace {

// Wraps an angle into [0, 360). fmod keeps the sign, so -450 becomes -90 and then 270. A tiny
// negative angle plus 360 can round to exactly 360, which the last line turns into 0.
float PositiveDegrees(float radians) {
  float degrees = radians * 180 / Pi;
  degrees = std::fmod(degrees, 360.0f);
  if (degrees < 0) degrees += 360;
  return degrees >= 360 ? 0 : degrees;
}

}  // namespace

Quaternion FromEuler(Vector3 degrees) {
  // Pi / 360 converts to radians and halves at once, because a quaternion holds the sine and
  // cosine of half the angle.
  const Vector3 half = degrees * (Pi / 360);
  const Quaternion x(std::cos(half.x), std::sin(half.x), 0, 0);
  const Quaternion y(std::cos(half.y), 0, std::sin(half.y), 0);
  const Quaternion z(std::cos(half.z), 0, 0, std::sin(half.z));
  return y * x * z;
}

Vector3 ToEuler(const Quaternion& rotation) {
  const Quaternion q = glm::normalize(rotation);
  const float sinPitch = 2 * (q.w * q.x - q.y * q.z);
  // This branch also catches a sine that rounding pushed above 1, for which asin would return NaN.
  if (std::abs(sinPitch) > 0.999999f) {
    // When looking straight up or down, yaw and roll turn about the same axis, so their sum is
    // returned as yaw.
    return {sinPitch > 0 ? 90.0f : 270.0f, PositiveDegrees(2 * std::atan2(q.y, q.w)), 0};
  }
  return {
      PositiveDegrees(std::asin(sinPitch)),
      PositiveDegrees(std::atan2(2 * (q.x * q.z + q.w * q.y), 1 - 2 * (q.x * q.x + q.y * q.y))),
      PositiveDegrees(std::atan2(2 * (q.x * q.y + q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z)))};
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
  const Vector3 z = Normalize(forward);
  if (z == Vector3(0)) return Quaternion(1, 0, 0, 0);
  Vector3 x = Normalize(glm::cross(up, z));
  // Reached when `up` and `forward` are parallel and have no cross product. For `forward` (0, 1,
  // 0) and the default `up`, the substitute (0, 0, -1) gives x = (1, 0, 0), so the x axis stays
  // where it was.
  if (x == Vector3(0)) x = Normalize(glm::cross(Vector3(0, 0, z.y > 0 ? -1 : 1), z));
  return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

Quaternion Slerp(const Quaternion& from, const Quaternion& to, float fraction) {
  // The dot product of a quaternion with itself is its squared length, so the limit is a length of
  // 1e-6.
  if (glm::dot(from, from) < 1e-12f) return to;
  if (glm::dot(to, to) < 1e-12f) return from;
  return glm::normalize(glm::slerp(glm::normalize(from), glm::normalize(to), Clamp01(fraction)));
}

float Angle(const Quaternion& from, const Quaternion& to) {
  // The dot product is the cosine of half the angle, hence 360 / Pi below: 0.7071 gives 90
  // degrees. q and -q are the same rotation, so the sign is dropped. Rounding above 1 would make
  // acos return NaN.
  const float cosine = std::min(1.0f, std::abs(glm::dot(from, to)));
  return cosine > 0.999999f ? 0 : std::acos(cosine) * 360 / Pi;
}

Vector3 Normalize(Vector3 vector) {
  const float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vector3(0);
}

Vector2 Normalize(Vector2 vector) {
  const float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vector2(0);
}

bool Approximately(float a, float b) {
  // The second limit makes 0 equal to 0, since the relative limit is 0 there and the comparison is
  // strict.
  return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)),
                                    8 * std::numeric_limits<float>::denorm_min());
}

float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }

float Lerp(float from, float to, float fraction) { return from + (to - from) * Clamp01(fraction); }
Vector2 Lerp(Vector2 from, Vector2 to, float fraction) {
  return from + (to - from) * Clamp01(fraction);
}
Vector3 Lerp(Vector3 from, Vector3 to, float fraction) {
  return from + (to - from) * Clamp01(fraction);
}
Color Lerp(const Color& from, const Color& to, float fraction) {
  return {Lerp(from.r, to.r, fraction), Lerp(from.g, to.g, fraction), Lerp(from.b, to.b, fraction),
          Lerp(from.a, to.a, fraction)};
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime) {
  smoothTime = std::max(0.0001f, smoothTime);
  const float omega = 2 / smoothTime;
  const float x = omega * deltaTime;
  // Approximates e^-x and stays between 0 and 1 however long the frame is. From 0 to 10 at rest,
  // with smoothTime 0.5 and deltaTime 0.1, x is 0.4, decay 0.67, step -4 and the result about
  // 0.62.
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float change = current - target;
  const float step = (velocity + omega * change) * deltaTime;
  velocity = (velocity - omega * step) * decay;
  const float result = target + (change + step) * decay;
  // On the way up from 0 to 10, a result of 10.2 has passed the target. It then stops there, with
  // no speed left to carry it on.
  const bool overshot = (target - current > 0) == (result > target);
  if (!overshot) return result;
  velocity = 0;
  return target;
}

Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime,
                   float deltaTime) {
  smoothTime = std::max(0.0001f, smoothTime);
  const float omega = 2 / smoothTime;
  const float x = omega * deltaTime;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const Vector3 change = current - target;
  const Vector3 step = (velocity + omega * change) * deltaTime;
  velocity = (velocity - omega * step) * decay;
  const Vector3 result = target + (change + step) * decay;
  // A positive dot product means that the result lies beyond the target, seen from `current`.
  if (glm::dot(target - current, result - target) <= 0) return result;
  velocity = Vector3(0);
  return target;
}

}  // namespace racer::engine
