/*
 * Converts between UTF-8 bytes and code points, and measures text in UTF-16 units. Both measuring
 * functions walk the text with NextCharacter, so a malformed byte counts as one unit there. No
 * state is kept; the caller carries the offset from call to call.
 */
#include "engine/text/utf8.h"

namespace racer::engine {
namespace {

constexpr char32_t Replacement = 0xFFFD;

}  // namespace

// The offset must be below the text's size. On bad input it moves by one byte only, so decoding
// resumes at the byte right after the lead.
char32_t NextCharacter(std::string_view text, std::size_t& offset) {
  const auto lead = static_cast<unsigned char>(text[offset++]);
  if (lead < 0x80) return lead;
  const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
  if (lead < 0xC2 || lead > 0xF4 || offset + more > text.size()) return Replacement;
  // Keeps the 5, 4 or 3 payload bits of the lead. For C3 A9, the lead gives 3, and 3 << 6 | 0x29
  // is U+00E9.
  char32_t character = lead & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    const auto next = static_cast<unsigned char>(text[offset + i]);
    if ((next & 0xC0) != 0x80) return Replacement;
    character = character << 6 | (next & 0x3F);
  }
  // Rejects overlong forms: E0 80 80 would otherwise decode to 0.
  const char32_t smallest = more == 3 ? 0x10000 : more == 2 ? 0x800 : 0x80;
  const bool isSurrogate = character >= 0xD800 && character < 0xE000;
  if (character < smallest || character > 0x10FFFF || isSurrogate) return Replacement;
  offset += more;
  return character;
}

void AppendCharacter(std::string& text, char32_t character) {
  const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (character < 0x80) {
    add(character);
  } else if (character < 0x800) {
    add(0xC0 | character >> 6);
    add(0x80 | (character & 0x3F));
  } else if (character < 0x10000) {
    add(0xE0 | character >> 12);
    add(0x80 | (character >> 6 & 0x3F));
    add(0x80 | (character & 0x3F));
  } else {
    add(0xF0 | character >> 18);
    add(0x80 | (character >> 12 & 0x3F));
    add(0x80 | (character >> 6 & 0x3F));
    add(0x80 | (character & 0x3F));
  }
}

int CountUtf16(std::string_view text) {
  int units = 0;
  for (std::size_t at = 0; at < text.size();) units += NextCharacter(text, at) > 0xFFFF ? 2 : 1;
  return units;
}

std::string_view TakeUtf16(std::string_view text, int units) {
  std::size_t end = 0;
  // The end follows only after a character has fitted. With 2 units, "a" leaves 1 and an emoji
  // then -1, so only "a" is returned.
  for (std::size_t at = 0; at < text.size(); end = at) {
    units -= NextCharacter(text, at) > 0xFFFF ? 2 : 1;
    if (units < 0) break;
  }
  return text.substr(0, end);
}

}  // namespace racer::engine
