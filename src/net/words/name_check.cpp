#include "net/words/name_check.h"

#include <unicode/uchar.h>

#include "core/dialog/tips_dialog.h"
#include "core/kits/string_kit.h"
#include "engine/data/localisation.h"
#include "engine/text/utf8.h"
#include "net/words/sensitive_words.h"

namespace racer::net {
namespace {

constexpr char32_t Joiner = 0x200D, NoCharacter = 0xFFFD, EmptyBraille = 0x2800;
constexpr std::uint32_t Commands =
    U_GC_CC_MASK | U_GC_CF_MASK | U_GC_CS_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK;

bool IsVisible(char32_t character) {
  return !(U_GET_GC_MASK(character) & (Commands | U_GC_ZS_MASK | U_GC_M_MASK)) &&
         character != EmptyBraille &&
         !u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

bool IsPlain(std::string_view name) {
  bool isSeen = false;
  for (std::size_t at = 0; at < name.size();) {
    const char32_t character = engine::NextCharacter(name, at);
    std::size_t ahead = at;
    const bool joinsEmoji =
        character == Joiner && isSeen && at < name.size() &&
        u_hasBinaryProperty(engine::NextCharacter(name, ahead), UCHAR_EXTENDED_PICTOGRAPHIC);
    const bool isCommand = U_GET_GC_MASK(character) & Commands;
    if (character == NoCharacter || (isCommand && !joinsEmoji)) return false;
    isSeen = isSeen || IsVisible(character);
  }
  return isSeen;
}

}  // namespace

bool NameCheck::IsPresentable(std::string_view name) {
  return IsPlain(name) && !SensitiveWords::HasSensitiveWords(name);
}

bool NameCheck::IsAllowed(std::string_view name, std::string_view lengthTerm) {
  const int length = core::StringKit::StrLength(name);
  if (length < MinLen || length > MaxLen || !IsPlain(name)) {
    core::TipsDialog::ShowDialog(engine::Localise(lengthTerm));
  } else if (SensitiveWords::HasSensitiveWords(name)) {
    core::TipsDialog::ShowDialog(engine::Localise("tip_text_illegal"));
  } else {
    return true;
  }
  return false;
}

}  // namespace racer::net
