/*
 * Builds display texts and handles UTF-8 strings character by character. The functions that
 * measure, cut or filter walk the text with NextCharacter, which moves a byte index past one
 * character, so cuts fall between characters. StrLength and RetainSpecifyLengthStr share GetWidth,
 * but the latter charges more beyond the basic plane.
 */
#include "core/kits/string_kit.h"

#include "engine/data/encoding.h"
#include "engine/data/format.h"
#include "engine/math/random.h"
#include "engine/text/utf8.h"

namespace racer::core {
namespace {

constexpr char32_t FirstBeyondBasicPlane = 0x10000;

int GetWidth(char32_t character) { return character < 0x80 && character != '?' ? 1 : 2; }

}  // namespace

std::string StringKit::NumberFormat(std::int64_t number, std::int64_t limit) {
  // Limits the number before negating it, because the smallest number cannot be negated.
  constexpr std::int64_t Most = std::numeric_limits<std::int64_t>::max();
  if (number < 0) return "-" + NumberFormat(-std::max(number, -Most), limit);
  if (number < limit) return std::to_string(number);
  // Finds the power of ten that leaves at most three digits: 12345 gives 100, as 12345 / 100 is
  // 123.
  std::int64_t unit = 1;
  while (number / unit >= 1000) unit *= 10;
  // Cuts the lower digits in integers, before formatting could round them up: 999999 becomes
  // 999000 and shows 999K, not 1000K.
  const double shown = static_cast<double>(number / unit * unit);
  return shown < 1e6 ? engine::Format("{0:0.##}K", shown / 1e3)
                     : engine::Format("{0:0.##}M", shown / 1e6);
}

std::string StringKit::NumberStr(std::int64_t value) { return engine::Format("{0:#,0}", value); }

std::string StringKit::NumberHandleZero(std::int32_t value) {
  return value < 1 ? "--" : std::to_string(value);
}
std::string StringKit::NumberHandleZeroFormat(std::int64_t value) {
  return value < 1 ? "--" : NumberStr(value);
}

std::string StringKit::Md5Sum(std::string_view text) { return engine::GetMd5(text); }

std::string StringKit::GenerateName(int len) {
  // "l" is twice as likely.
  static constexpr std::string_view Consonants[] = {"b",  "c",  "d", "f", "g", "h", "j", "k",
                                                    "l",  "m",  "l", "n", "p", "q", "r", "s",
                                                    "sh", "zh", "t", "v", "w", "x"};
  static constexpr std::string_view Vowels[] = {"a", "e", "i", "o", "u", "ae", "y"};
  const auto pick = [](const auto& letters) {
    return letters[engine::Random::Shared().Range(0, static_cast<int>(std::size(letters)))];
  };
  std::string name(pick(Consonants));
  for (char& letter : name) letter = static_cast<char>(letter - 'a' + 'A');
  name += pick(Vowels);
  // Each round adds a pair, so an odd len is rounded up: 5 gives three pairs, and two-letter items
  // add more.
  for (int i = 2; i < len; i += 2) {
    name += pick(Consonants);
    name += pick(Vowels);
  }
  return name;
}

int StringKit::StrLength(std::string_view text) {
  int length = 0;
  for (std::size_t at = 0; at < text.size();) length += GetWidth(engine::NextCharacter(text, at));
  return length;
}

std::string StringKit::RetainSpecifyLengthStr(std::string_view text, int length) {
  if (StrLength(text) <= length) return std::string(text);
  std::size_t end = 0;
  // `end` trails `next` by one character, so the break drops the one that did not fit.
  for (std::size_t next = 0; next < text.size(); end = next) {
    const char32_t character = engine::NextCharacter(text, next);
    // Two emoji pass the check above at length 4, but at length 3 the first one already costs 4
    // and the result is empty.
    length -= character < FirstBeyondBasicPlane ? GetWidth(character) : 4;
    if (length < 0) break;
  }
  return std::string(text.substr(0, end));
}

std::string StringKit::RemoveEmoji(std::string_view text) {
  std::string kept;
  for (std::size_t at = 0; at < text.size();) {
    const char32_t character = engine::NextCharacter(text, at);
    const bool isDingbat = character >= 0x2702 && character <= 0x27B0;
    // Anything beyond the basic plane goes, not only emoji; within it, just U+2702 to U+27B0 is
    // dropped.
    if (character < FirstBeyondBasicPlane && !isDingbat) engine::AppendCharacter(kept, character);
  }
  return kept;
}

std::string& StringKit::RemoveLast(std::string& builder) {
  std::size_t last = 0;
  // Walks from the front because characters differ in bytes; `last` ends as the start of the final
  // one, or 0 if the string is empty.
  for (std::size_t next = 0; next < builder.size(); engine::NextCharacter(builder, next)) {
    last = next;
  }
  builder.resize(last);
  return builder;
}

}  // namespace racer::core
