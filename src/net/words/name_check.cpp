/*
 * Decides which names players may use, and strips invisible characters from names to be shown.
 * MakeReadable rebuilds a name from the characters it keeps, and the readability test compares
 * this copy with the original, so both follow the same rules.
 */
#include "net/words/name_check.h"

#include <unicode/uchar.h>

#include "core/dialog/tips_dialog.h"
#include "core/kits/string_kit.h"
#include "engine/data/bad_words.h"
#include "engine/data/localisation.h"
#include "engine/text/utf8.h"

namespace racer::net {
namespace {

constexpr char32_t NotUtf8 = 0xFFFD, BlankPattern = 0x2800;

bool IsHidden(char32_t c) {
  const auto letter = static_cast<UChar32>(c);
  const auto kind = u_charType(letter);
  return u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT) ||
         kind == U_CONTROL_CHAR || kind == U_FORMAT_CHAR || kind == U_LINE_SEPARATOR ||
         kind == U_PARAGRAPH_SEPARATOR || c == NotUtf8 || c == BlankPattern;
}

// Invisible parts of an emoji: joiners, variation selectors, and the letters of flags.
bool JoinsEmojis(char32_t c) {
  return c == 0x200D || (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0xE0020 && c <= 0xE007F);
}

bool IsEmoji(char32_t c) {
  // Skin tones are not pictographs in Unicode's data, so without the second test a joiner after
  // one would be dropped.
  return u_hasBinaryProperty(static_cast<UChar32>(c), UCHAR_EXTENDED_PICTOGRAPHIC) ||
         u_hasBinaryProperty(static_cast<UChar32>(c), UCHAR_EMOJI_MODIFIER);
}

bool IsSeen(char32_t letter) {
  return !IsHidden(letter) && !u_isUWhiteSpace(static_cast<UChar32>(letter));
}

}  // namespace

std::string NameCheck::MakeReadable(std::string_view name) {
  std::string readable;
  bool isAnythingSeen = false, isInEmoji = false;
  for (std::size_t at = 0; at < name.size();) {
    const char32_t letter = engine::NextCharacter(name, at);
    if (!IsHidden(letter)) {
      // Only visible characters change this flag, so several joiners in a row survive after an
      // emoji, while U+200D between two letters is removed.
      isInEmoji = IsEmoji(letter);
    } else if (!isInEmoji || !JoinsEmojis(letter)) {
      continue;
    }
    isAnythingSeen |= IsSeen(letter);
    engine::AppendCharacter(readable, letter);
  }
  // White space is kept but does not count as seen, so a name of spaces alone becomes empty.
  return isAnythingSeen ? readable : std::string();
}

bool NameCheck::IsPresentable(std::string_view name) {
  return IsReadable(name) && !engine::HasBadWordInName(name);
}

bool NameCheck::IsAllowed(std::string_view name, std::string_view lengthTerm) {
  const int length = core::StringKit::StrLength(name);
  if (length < MinLen || length > MaxLen || !IsReadable(name)) {
    core::TipsDialog::ShowDialog(engine::Localise(lengthTerm));
  } else if (!IsPresentable(name)) {
    // The name is readable here, so only a bad word leads to this branch.
    core::TipsDialog::ShowDialog(engine::Localise("tip_text_illegal"));
  } else {
    return true;
  }
  return false;
}

}  // namespace racer::net
