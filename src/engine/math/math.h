#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace racer::engine {

// Left-handed, y up, z forward. Angles that people read are degrees.
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;
using Matrix4 = glm::mat4;

inline constexpr float Pi = 3.14159265358979f;

// Linear RGBA as authored (sRGB values from 0 to 1); above 1 it glows.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  friend bool operator==(const Color&, const Color&) = default;
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

// The lower left corner and the size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  friend bool operator==(const Rect&, const Rect&) = default;
  Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  // The lower and left edges belong to the rectangle, the upper and right ones do not.
  bool Contains(Vector2 point) const {
    return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height;
  }
};

// Degrees about x, y and z: yaw (y) first seen from outside, then pitch (x), then roll (z).
Quaternion FromEuler(Vector3 degrees);
// The same angles back, each in [0, 360).
Vector3 ToEuler(const Quaternion& rotation);
// z along forward, y as near to up as possible; no rotation when forward has no length.
Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});
// Along the shorter way; the fraction is clamped to 0..1. A zero quaternion counts as "not there
// yet": the other one is returned.
Quaternion Slerp(const Quaternion& from, const Quaternion& to, float fraction);
// Degrees between two rotations, 0 to 180.
float Angle(const Quaternion& from, const Quaternion& to);

// Length 1, or zero when the vector is no longer than 1e-5.
Vector3 Normalize(Vector3 vector);
Vector2 Normalize(Vector2 vector);
// True when the difference is below the larger of a millionth of the greater value and a few
// smallest floats.
bool Approximately(float a, float b);

float Clamp01(float value);
float Lerp(float from, float to, float fraction);  // fraction clamped
Vector2 Lerp(Vector2 from, Vector2 to, float fraction);
Vector3 Lerp(Vector3 from, Vector3 to, float fraction);
Color Lerp(const Color& from, const Color& to, float fraction);

// Critically damped approach; the caller keeps the velocity between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime);
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime,
                   float deltaTime);

}  // namespace racer::engine
