#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace racer::core {

// Numbers and names as players read them.
class StringKit {
 public:
  // Three digits count: "9999", "12.3K", "999K", "1.23M". Never rounded up. Below the limit numbers
  // are written in full.
  static std::string NumberFormat(std::int64_t number, std::int64_t limit = 10'000);
  static std::string NumberStr(std::int64_t value);  // "1,234,567"
  // "--" when there is nothing to count.
  static std::string NumberHandleZero(std::int32_t value);
  static std::string NumberHandleZeroFormat(std::int64_t value);

  static std::string Md5Sum(std::string_view text);
  // A random name that can be spoken, of syllables of about two letters.
  static std::string GenerateName(int len);

  // The width of a name: characters beyond ASCII, and "?", count twice.
  static int StrLength(std::string_view text);
  // The longest beginning within that width. When it has to cut, an emoji counts four.
  static std::string RetainSpecifyLengthStr(std::string_view text, int length);
  static std::string RemoveEmoji(std::string_view text);
  // For lists of words that were put together with a separator behind each.
  static std::string& RemoveLast(std::string& builder);
};

}  // namespace racer::core
