#pragma once

#include <charconv>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/math/math.h"

// The text form of simple values in templates and tables, which always has a decimal point,
// regardless of the locale. ParseText returns false and leaves the value alone unless the whole
// text is valid. To give a type a text form, add both functions in its namespace.
namespace racer::engine {

bool ParseText(std::string_view text, bool& value);  // true, false, 1, 0
bool ParseText(std::string_view text, float& value);
bool ParseText(std::string_view text, double& value);
bool ParseText(std::string_view text, std::string& value);
// Vectors have the form "x,y". A single number sets all components.
bool ParseText(std::string_view text, Vector2& value);
bool ParseText(std::string_view text, Vector3& value);
bool ParseText(std::string_view text, Vector4& value);
bool ParseText(std::string_view text, Rect& value);
// "#RRGGBB", "#RRGGBBAA" or "rgba(36,22,56,0.66)".
bool ParseText(std::string_view text, Color& value);
template <class T>
requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) bool ParseText(std::string_view text,
                                                                           T& value) {
  T parsed;
  if (text.starts_with('+')) text.remove_prefix(1);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), parsed);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  value = parsed;
  return true;
}

std::string PrintText(bool value);
std::string PrintText(float value);  // the shortest text that reads back as the same number
std::string PrintText(double value);
std::string PrintText(const std::string& value);
std::string PrintText(Vector2 value);
std::string PrintText(Vector3 value);
std::string PrintText(Vector4 value);
std::string PrintText(const Rect& value);
std::string PrintText(const Color& value);
template <class T>
requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) std::string PrintText(T value) {
  return std::to_string(value);
}

template <class T>
concept HasTextForm = requires(T value, std::string_view text) {
  { ParseText(text, value) } -> std::same_as<bool>;
  PrintText(value);
};

}  // namespace racer::engine
