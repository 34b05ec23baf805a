#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Fills in placeholders in texts. Numbers use "." and "," regardless of the locale. Examples:
//   {0}       the argument; numbers in their shortest form
//   {0:00}    at least two digits        {0:0.##}  up to two decimals      {0:#,0}  12,345
//   {0:f2}    two decimals               {0:P2}    50.00 % for 0.5         {0:D3}   007
// The digits may be surrounded by literals ({0:0.#K}). Halves are rounded away from zero.
namespace racer::engine {

class FormatArgument {
 public:
  template <std::integral T>
  FormatArgument(T value) : kind(Kind::Integer), integer(static_cast<std::int64_t>(value)) {}
  FormatArgument(float value) : kind(Kind::Float), real(value) {}
  FormatArgument(double value) : kind(Kind::Double), real(value) {}
  FormatArgument(std::string_view value) : kind(Kind::Text), text(value) {}
  FormatArgument(const std::string& value) : kind(Kind::Text), text(value) {}
  FormatArgument(const char* value) : kind(Kind::Text), text(value) {}

  void Append(std::string& to, std::string_view format) const;

 private:
  enum class Kind { Integer, Float, Double, Text } kind;
  std::int64_t integer = 0;
  double real = 0;
  std::string_view text;
};

// Fills in the placeholders in one pass, so that braces in an argument are shown as they are. A
// placeholder without an argument stays in the text.
std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments);

template <class... Args>
std::string Format(std::string_view format, const Args&... args) {
  if constexpr (sizeof...(Args) == 0) {
    return FormatWith(format, {});
  } else {
    const FormatArgument arguments[] = {FormatArgument(args)...};
    return FormatWith(format, arguments);
  }
}

}  // namespace racer::engine
