#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace racer::engine {

// Coordinates are left-handed, with y up and z forward. Angles are in degrees unless noted.
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix4 = glm::mat4;

inline constexpr float Pi = 3.14159265358979f;

// sRGB values from 0 to 1, as in assets. Tints may be above 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  friend bool operator==(const Color&, const Color&) = default;
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

// A rectangle, given by its lower left corner and its size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  friend bool operator==(const Rect&, const Rect&) = default;
  Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  // Includes the lower and left edges, but not the upper and right ones.
  bool Contains(Vector2 point) const {
    return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height;
  }
};

// Returns the rotation by these angles about the fixed axes z, x and y, in this order.
Quaternion FromEuler(Vector3 degrees);
// Returns the angles for FromEuler, each in [0, 360).
Vector3 ToEuler(const Quaternion& rotation);
// Returns the rotation that turns the z axis to `forward`, and the y axis as close to `up` as
// possible. Returns the identity if `forward` is zero.
Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});
// Interpolates along the shorter arc, with `fraction` clamped to 0..1. If one rotation is zero,
// which means that it was never set, returns the other.
Quaternion Slerp(const Quaternion& from, const Quaternion& to, float fraction);
// Returns the angle between the rotations, from 0 to 180 degrees.
float Angle(const Quaternion& from, const Quaternion& to);

// Returns the vector scaled to length 1, or zero if `vector` is no longer than 1e-5.
Vector3 Normalize(Vector3 vector);
Vector2 Normalize(Vector2 vector);
// Whether the values differ by less than a millionth of the larger one, or by less than 8 times the
// smallest float.
bool Approximately(float a, float b);

float Clamp01(float value);
float Lerp(float from, float to, float fraction);  // all overloads clamp `fraction` to 0..1
Vector2 Lerp(Vector2 from, Vector2 to, float fraction);
Vector3 Lerp(Vector3 from, Vector3 to, float fraction);
Color Lerp(const Color& from, const Color& to, float fraction);

// Moves `current` toward `target` like a critically damped spring, and returns the new value. The
// caller keeps `velocity` between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime);
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime,
                   float deltaTime);

}  // namespace racer::engine
