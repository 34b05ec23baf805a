/*
 * Finds line breaks and converts to upper case with ICU, by the rules of the current language.
 * FindLineBreaks walks through the breaks that the strict rules allow and grades each by the
 * phrase rules and SplitsWord. The ICU iterators are kept for each locale and hold a text and a
 * position, so calls must not overlap.
 */
#include "engine/text/language_rules.h"

#include <unicode/ubrk.h>
#include <unicode/ucasemap.h>
#include <unicode/utext.h>

#include "engine/data/localisation.h"
#include "engine/text/utf8.h"

namespace racer::engine {
namespace {

const char* GetLocale() { return Localisation::Instance().GetLanguage().code.data(); }

struct RulesRelease {
  void operator()(UBreakIterator* rules) const { ubrk_close(rules); }
};

// Returns ICU's rules for line breaks in the current language. `kind` is an ICU keyword that
// selects a variant.
UBreakIterator* FindRules(const char* kind, UText& text) {
  static std::map<std::string, std::unique_ptr<UBreakIterator, RulesRelease>> known;
  const std::string locale = GetLocale() + std::string(kind);
  auto& rules = known[locale];
  UErrorCode error = U_ZERO_ERROR;
  if (!rules) rules.reset(ubrk_open(UBRK_LINE, locale.c_str(), nullptr, 0, &error));
  ubrk_setUText(rules.get(), &text, &error);
  // ICU functions do nothing if the error is already set, so one check covers both calls.
  if (U_FAILURE(error)) throw std::runtime_error(u_errorName(error));
  return rules.get();
}

bool IsHangul(char32_t c) { return c >= 0xAC00 && c < 0xD7A4; }
bool IsHan(char32_t c) { return c >= 0x4E00 && c < 0xA000; }
bool IsHiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }

// Whether a break would split a word, although ICU allows it. Korean has spaces between words, like
// Latin scripts. In Japanese, ICU mistakes some endings for words.
bool SplitsWord(std::string_view text, std::size_t offset) {
  // Steps back over UTF-8 continuation bytes to the start of the previous character: from 3 to 0
  // for a Korean syllable of three bytes. The offset must lie between two characters, before the
  // end.
  std::size_t start = offset;
  while (start > 0 && (static_cast<unsigned char>(text[--start]) & 0xC0) == 0x80) {
  }
  const std::string_view line = text.substr(0, offset), next = text.substr(offset);
  const char32_t before = NextCharacter(text, start), after = NextCharacter(text, offset);
  return (IsHangul(before) && IsHangul(after)) || (IsHan(before) && IsHiragana(after)) ||
         line.ends_with("っ") || line.ends_with("くだ") || next.starts_with("てい") ||
         next.starts_with("しょう");
}

}  // namespace

void FindLineBreaks(std::string_view text, std::vector<LineBreak>& breaks) {
  breaks.clear();
  UErrorCode error = U_ZERO_ERROR;
  UText reader = UTEXT_INITIALIZER;
  utext_openUTF8(&reader, text.data(), static_cast<std::int64_t>(text.size()), &error);
  UBreakIterator* const rules = FindRules("@lb=strict", reader);
  UBreakIterator* const phrases = FindRules("@lw=phrase", reader);
  // Starts after offset 0. The offsets count bytes, because the reader is opened on UTF-8.
  for (int at = ubrk_next(rules); at != UBRK_DONE; at = ubrk_next(rules)) {
    const auto offset = static_cast<std::uint32_t>(at);
    // ICU also reports the end of the text, where no new line starts.
    if (offset == text.size()) break;
    // Other breaks are kept with a lower grade, for phrases too long for a line.
    const bool isGood = ubrk_isBoundary(phrases, at) && !SplitsWord(text, offset);
    breaks.push_back({offset, isGood ? LineStart::Good : LineStart::InPhrase});
  }
  utext_close(&reader);
}

std::string ToUpperCase(std::string_view text) {
  UErrorCode error = U_ZERO_ERROR;
  UCaseMap* rules = ucasemap_open(GetLocale(), 0, &error);
  // Upper case can take three times the bytes: "ΐ" has two, but becomes a letter and two accents
  // with six.
  std::string upper(text.size() * 3, '\0');
  const int length = ucasemap_utf8ToUpper(rules, upper.data(), static_cast<int>(upper.size()),
                                          text.data(), static_cast<int>(text.size()), &error);
  ucasemap_close(rules);
  // Cuts off the unused rest. A failure gives an empty text.
  upper.resize(U_SUCCESS(error) ? length : 0);
  return upper;
}

}  // namespace racer::engine
