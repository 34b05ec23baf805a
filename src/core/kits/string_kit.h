#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace racer::core {

// Formats numbers and names for display.
class StringKit {
 public:
  // Shortens to three digits, always rounding down: "9999", "12.3K", "999K", "1.23M". Numbers below
  // the limit are written in full.
  static std::string NumberFormat(std::int64_t number, std::int64_t limit = 10'000);
  static std::string NumberStr(std::int64_t value);  // "1,234,567"
  // Return "--" for values below 1.
  static std::string NumberHandleZero(std::int32_t value);
  static std::string NumberHandleZeroFormat(std::int64_t value);

  static std::string Md5Sum(std::string_view text);
  // Returns a random pronounceable name of about `len` letters.
  static std::string GenerateName(int len);

  // The width of a name. Characters outside ASCII, and "?", count twice.
  static int StrLength(std::string_view text);
  // Shortens a text whose StrLength is above `length`. An emoji then counts as four.
  static std::string RetainSpecifyLengthStr(std::string_view text, int length);
  static std::string RemoveEmoji(std::string_view text);
  // Removes the last character, such as the separator after the last item of a list.
  static std::string& RemoveLast(std::string& builder);
};

}  // namespace racer::core
