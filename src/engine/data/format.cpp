/*
 * Fills placeholders in texts and lays out numbers by itself, without the locale. FormatWith finds
 * the placeholders and passes their formats to FormatArgument::Append, which turns a finite number
 * into a Decimal, a string of digits with a movable point. AppendNumber maps the format to a
 * Layout, directly for the standard letters or through AppendCustom for patterns, and the free
 * Append rounds the Decimal and prints it. Rounding and percentages work on the decimal digits,
 * not on the binary number.
 */
#include "engine/data/format.h"

#include <array>
#include <charconv>
#include <cmath>

namespace racer::engine {
namespace {

// The digits of a number. `point` is the position of the decimal point, which may be outside the
// digits.
struct Decimal {
  bool isNegative = false;
  std::string digits;
  // 12.5 has the digits 125 and the point 2; 0.05 has the digit 5 and the point -1.
  int point = 0;

  static Decimal Of(std::int64_t value) {
    Decimal result;
    result.isNegative = value < 0;
    // Drops the sign from the text instead of negating the value, because the smallest 64-bit
    // integer has no positive counterpart.
    result.digits = std::to_string(value).substr(value < 0 ? 1 : 0);
    result.point = static_cast<int>(result.digits.size());
    return result;
  }

  // Uses only the digits that the type represents reliably, so that 0.1 + 0.2 is 0.3.
  static Decimal Of(double value, int significant) {
    std::array<char, 64> buffer;
    const char* end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), std::abs(value),
                                    std::chars_format::scientific, significant - 1)
                          .ptr;
    const std::string_view text(buffer.data(), static_cast<std::size_t>(end - buffer.data()));
    const std::size_t exponent = text.find('e');
    Decimal result;
    result.isNegative = std::signbit(value);
    result.digits = text.substr(0, 1);
    // With 7 digits, 1234.5 becomes 1.234500e+03: the digits are 1234500, and the exponent 3 plus
    // 1 gives the point 4. from_chars does not accept a plus sign, so it is skipped.
    if (exponent > 2) result.digits += text.substr(2, exponent - 2);
    std::from_chars(text.data() + exponent + (text[exponent + 1] == '+' ? 2 : 1), end,
                    result.point);
    ++result.point;
    return result;
  }

  void Round(int decimals) {
    const int kept = point + decimals;
    if (kept >= std::ssize(digits)) return;
    // The first dropped digit decides. For 0.996 with two decimals, the 6 rounds 99 up to 00, a 1
    // goes in front and the point moves from 0 to 1, giving 1.00.
    const bool isUp = kept >= 0 && digits[static_cast<std::size_t>(kept)] >= '5';
    digits.resize(static_cast<std::size_t>(std::max(kept, 0)));
    if (!isUp) return;
    auto digit = digits.rbegin();
    while (digit != digits.rend() && *digit == '9') *digit++ = '0';
    if (digit != digits.rend()) {
      ++*digit;
    } else {
      digits.insert(digits.begin(), '1');
      ++point;
    }
  }

  bool IsZero() const { return digits.find_first_not_of('0') == std::string::npos; }
  char At(int place) const {
    return place >= 0 && place < std::ssize(digits) ? digits[static_cast<std::size_t>(place)] : '0';
  }
};

struct Layout {
  int wholeDigits = 1;  // the minimum, reached with leading zeros
  int minDecimals = 0, maxDecimals = 0;
  bool isGrouped = false;
};

void Append(std::string& to, Decimal number, const Layout& layout) {
  number.Round(layout.maxDecimals);
  int first = 0;
  while (first < number.point && number.At(first) == '0') ++first;
  const int whole = std::max(number.point - first, layout.wholeDigits);
  // Drops zeros at the end down to minDecimals: 2.50 with at most two decimals becomes 2.5.
  int decimals = layout.maxDecimals;
  while (decimals > layout.minDecimals && number.At(number.point + decimals - 1) == '0') --decimals;
  // Runs after rounding, so that -0.001 with two decimals is 0.00 without a minus.
  if (number.isNegative && !number.IsZero()) to += '-';
  for (int left = whole; left > 0; --left) {
    // Places before the first digit read as 0, which gives the leading zeros: 7 with three whole
    // digits is 007.
    to += number.At(number.point - left);
    if (layout.isGrouped && left > 1 && left % 3 == 1) to += ',';
  }
  if (decimals > 0) to += '.';
  for (int i = 0; i < decimals; ++i) to += number.At(number.point + i);
}

// Formats such as "#,0.00 s": the digits and marks define the layout, the rest is copied.
void AppendCustom(std::string& to, Decimal number, std::string_view format) {
  const std::size_t first = format.find_first_of("0#");
  if (first == std::string_view::npos) {
    to += format;
    return;
  }
  const std::size_t start = first > 0 && format[first - 1] == '.' ? first - 1 : first;
  const std::size_t end = std::min(format.find_first_not_of("0#.,", start), format.size());
  const std::string_view pattern = format.substr(start, end - start);
  const std::size_t point = std::min(pattern.find('.'), pattern.size());
  const std::string_view whole = pattern.substr(0, point), decimals = pattern.substr(point);
  Layout layout;
  layout.wholeDigits = static_cast<int>(std::ranges::count(whole, '0'));
  layout.minDecimals = static_cast<int>(std::ranges::count(decimals, '0'));
  layout.maxDecimals = layout.minDecimals + static_cast<int>(std::ranges::count(decimals, '#'));
  layout.isGrouped = whole.find(',') != std::string_view::npos;
  const std::string_view after = format.substr(end);
  // A percent sign after the digits multiplies the number by 100 by moving the point: 0.5 with 0%
  // is 50%.
  if (after.find('%') != std::string_view::npos) number.point += 2;
  to += format.substr(0, start);
  Append(to, std::move(number), layout);
  to += after;
}

void AppendNumber(std::string& to, Decimal number, std::string_view format) {
  // 400 decimals cover the digits of even the smallest double, so nothing is rounded here.
  if (format.empty()) return Append(to, std::move(number), {1, 0, 400, false});
  int count = -1;
  const char* end = format.data() + format.size();
  // A standard format is one character, or one followed by a number. 00 also passes this test, but
  // its first character matches no case and leads to AppendCustom.
  const bool isStandard =
      format.size() == 1 || std::from_chars(format.data() + 1, end, count).ptr == end;
  const int decimals = count < 0 ? 2 : std::min(count, 99);
  switch (isStandard ? std::tolower(static_cast<unsigned char>(format[0])) : 0) {
    case 'd':
      return Append(to, std::move(number), {std::clamp(count, 1, 99), 0, 0, false});
    case 'f':
      return Append(to, std::move(number), {1, decimals, decimals, false});
    case 'n':
      return Append(to, std::move(number), {1, decimals, decimals, true});
    case 'p':
      number.point += 2;
      Append(to, std::move(number), {1, decimals, decimals, true});
      to += " %";
      return;
    default:
      return AppendCustom(to, std::move(number), format);
  }
}

}  // namespace

void FormatArgument::Append(std::string& to, std::string_view format) const {
  if (kind == Kind::Text) {
    to += text;
  } else if (kind == Kind::Integer) {
    AppendNumber(to, Decimal::Of(integer), format);
  } else if (std::isfinite(real)) {
    // A float widened to double carries stray digits: 0.1f is about 0.10000000149, and 7 digits
    // bring it back to 0.1.
    AppendNumber(to, Decimal::Of(real, kind == Kind::Float ? 7 : 15), format);
  } else {
    to += std::isnan(real) ? "NaN" : real > 0 ? "Infinity" : "-Infinity";
  }
}

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments) {
  std::string result;
  result.reserve(format.size() + 16);
  while (!format.empty()) {
    const std::size_t brace = format.find_first_of("{}");
    result += format.substr(0, brace);
    if (brace == std::string_view::npos) break;
    format.remove_prefix(brace);
    if (format.size() > 1 && format[1] == format[0]) {
      result += format[0];
      format.remove_prefix(2);
      continue;
    }
    const std::size_t close = format.find('}');
    std::size_t index = 0;
    const auto [end, error] =
        std::from_chars(format.data() + 1, format.data() + format.size(), index);
    // Requiring a closing brace first also guarantees that `end` points at a character of the
    // text, because the digits stop there at the latest.
    const bool isPlaceholder = format[0] == '{' && close != std::string_view::npos &&
                               error == std::errc() && (*end == '}' || *end == ':') &&
                               index < arguments.size();
    if (!isPlaceholder) {
      result += format[0];
      format.remove_prefix(1);
      continue;
    }
    const std::size_t start = static_cast<std::size_t>(end - format.data()) + (*end == ':');
    arguments[index].Append(result, format.substr(start, std::max(close, start) - start));
    format.remove_prefix(close + 1);
  }
  return result;
}

}  // namespace racer::engine
