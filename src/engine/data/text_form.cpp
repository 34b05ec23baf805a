/*
 * Converts simple values to text and back with std::from_chars and std::to_chars, which ignore the
 * locale. Vectors, rectangles and the "rgba" form of colors share one parser for numbers separated
 * by commas. Parsers work on local variables and assign the target last, which is how a failed
 * parse leaves it unchanged.
 */
#include "engine/data/text_form.h"

#include <fmt/core.h>

#include <array>
#include <cmath>
#include <span>

namespace racer::engine {
namespace {

// Needed for texts such as "1, 2", because std::from_chars does not skip spaces.
std::string_view Trim(std::string_view text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
  return text;
}

template <class T>
bool ParseReal(std::string_view text, T& value) {
  // std::from_chars accepts a minus sign but no plus sign.
  if (text.starts_with('+')) text.remove_prefix(1);
  T parsed;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), parsed);
  // Comparing the end rejects texts with a valid start, such as "1.5x".
  if (error != std::errc() || end != text.data() + text.size()) return false;
  value = parsed;
  return true;
}

template <class T>
std::string PrintReal(T value) {
  // The shortest form of a float or double always fits in 64 characters, so the error needs no
  // check.
  std::array<char, 64> buffer;
  const auto [end, error] = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value);
  return std::string(buffer.data(), end);
}

// Parses numbers separated by commas. A single number sets all of them.
bool ParseNumbers(std::string_view text, std::span<float> numbers) {
  std::size_t count = 0;
  while (true) {
    const std::size_t comma = text.find(',');
    // The count is checked first, so that a surplus number fails instead of being written past the
    // end.
    if (count == numbers.size() || !ParseText(Trim(text.substr(0, comma)), numbers[count])) {
      return false;
    }
    ++count;
    if (comma == std::string_view::npos) break;
    text.remove_prefix(comma + 1);
  }
  if (count == 1) std::fill(numbers.begin(), numbers.end(), numbers[0]);
  // For three numbers, "2" gives 2, 2, 2, while "1,2" is refused.
  return count == 1 || count == numbers.size();
}

template <class T, std::size_t N>
bool ParseVector(std::string_view text, T& value) {
  std::array<float, N> numbers;
  if (!ParseNumbers(text, numbers)) return false;
  // Relies on the components being consecutive floats that start with x.
  std::copy(numbers.begin(), numbers.end(), &value.x);
  return true;
}

}  // namespace

bool ParseText(std::string_view text, bool& value) {
  if (text != "true" && text != "false" && text != "1" && text != "0") return false;
  value = text == "true" || text == "1";
  return true;
}
bool ParseText(std::string_view text, float& value) { return ParseReal(text, value); }
bool ParseText(std::string_view text, double& value) { return ParseReal(text, value); }
bool ParseText(std::string_view text, std::string& value) {
  value = text;
  return true;
}
bool ParseText(std::string_view text, Vector2& value) {
  return ParseVector<Vector2, 2>(text, value);
}
bool ParseText(std::string_view text, Vector3& value) {
  return ParseVector<Vector3, 3>(text, value);
}
bool ParseText(std::string_view text, Vector4& value) {
  return ParseVector<Vector4, 4>(text, value);
}
bool ParseText(std::string_view text, Rect& value) {
  // The order is x, y, width, height, and a single number sets all four.
  Vector4 numbers;
  if (!ParseText(text, numbers)) return false;
  value = {numbers.x, numbers.y, numbers.z, numbers.w};
  return true;
}

bool ParseText(std::string_view text, Color& value) {
  if (text.starts_with("rgba(") && text.ends_with(')')) {
    Vector4 parts;
    // Cuts off the 5 characters of "rgba(" and the closing parenthesis. Only red, green and blue
    // range to 255: "rgba(255,0,0,0.5)" gives 1, 0, 0, 0.5.
    if (!ParseText(text.substr(5, text.size() - 6), parts)) return false;
    value = {parts.x / 255, parts.y / 255, parts.z / 255, parts.w};
    return true;
  }
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
  std::uint32_t bits = 0;
  const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // Without alpha, the color is opaque: "#FF8000" becomes FF8000FF, which is 255, 128, 0, 255
  // before the division.
  if (text.size() == 7) bits = bits << 8 | 0xFF;
  value = {(bits >> 24) / 255.0f, (bits >> 16 & 255) / 255.0f, (bits >> 8 & 255) / 255.0f,
           (bits & 255) / 255.0f};
  return true;
}

std::string PrintText(bool value) { return value ? "true" : "false"; }
std::string PrintText(float value) { return PrintReal(value); }
std::string PrintText(double value) { return PrintReal(value); }
std::string PrintText(const std::string& value) { return value; }
std::string PrintText(Vector2 v) { return PrintText(v.x) + "," + PrintText(v.y); }
std::string PrintText(Vector3 v) { return PrintText(Vector2(v)) + "," + PrintText(v.z); }
std::string PrintText(Vector4 v) { return PrintText(Vector3(v)) + "," + PrintText(v.w); }
std::string PrintText(const Rect& r) { return PrintText(Vector4(r.x, r.y, r.width, r.height)); }
std::string PrintText(const Color& c) {
  // Clamping keeps each part at two digits. 0.5 gives 127.5, which rounds to 128 and prints as
  // "80".
  const auto byte = [](float part) { return static_cast<int>(std::lround(Clamp01(part) * 255)); };
  return fmt::format("#{:02X}{:02X}{:02X}{:02X}", byte(c.r), byte(c.g), byte(c.b), byte(c.a));
}

}  // namespace racer::engine
