#include "engine/data/bad_words.h"

#include <unicode/normalizer2.h>

#include <sstream>

#include "engine/base/log.h"
#include "engine/data/asset_files.h"

namespace racer::engine {
namespace {

// Letters of alphabets that part their words.
bool IsLetter(char32_t c) {
  return (c >= U'a' && c <= U'z') || (c >= 0xDF && c <= 0x24F && c != 0xF7) ||
         (c >= 0x430 && c <= 0x52F);
}

// As a reader takes it: without case, with accents on their letters, wide letters like all others,
// and nothing that cannot be seen.
std::u32string Fold(std::string_view text) {
  constexpr char32_t DotAbove = 0x307;  // what the Turkish İ leaves on its i
  UErrorCode error = U_ZERO_ERROR;
  const auto* const fold = icu::Normalizer2::getNFKCCasefoldInstance(error);
  const auto source =
      icu::UnicodeString::fromUTF8({text.data(), static_cast<std::int32_t>(text.size())});
  const icu::UnicodeString folded = fold ? fold->normalize(source, error) : source;
  std::u32string letters;
  for (std::int32_t i = 0; i < folded.length(); i = folded.moveIndex32(i, 1)) {
    const auto letter = static_cast<char32_t>(folded.char32At(i));
    if (letter != DotAbove) letters += letter;
  }
  return letters;
}

struct BadWord {
  std::u32string text;
  bool isOftenHarmless = false;
};

std::vector<BadWord> LoadWords() {
  const std::string text = ReadAssetFile("bad_words.txt").value_or(std::string());
  if (text.empty()) LogError("bad_words.txt is missing");
  std::vector<BadWord> words;
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) {
    if (line.empty() || line[0] == '#') continue;
    const bool isMarked = line[0] == '=';
    words.push_back({Fold(std::string_view(line).substr(isMarked)), isMarked});
  }
  return words;
}

bool Holds(const std::u32string& text, const std::u32string& word, bool isWholeMeant) {
  for (std::size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
    const std::size_t end = at + word.size();
    const bool isWhole =
        (at == 0 || !IsLetter(text[at - 1])) && (end == text.size() || !IsLetter(text[end]));
    if (isWhole || !isWholeMeant || !IsLetter(word[0])) return true;
  }
  return false;
}

bool HasBadWord(std::string_view text, bool isName) {
  static const std::vector<BadWord> words = LoadWords();
  const std::u32string folded = Fold(text);
  return std::any_of(words.begin(), words.end(), [&](const BadWord& word) {
    return Holds(folded, word.text, !isName || word.isOftenHarmless);
  });
}

}  // namespace

bool HasBadWord(std::string_view text) { return HasBadWord(text, false); }
bool HasBadWordInName(std::string_view name) { return HasBadWord(name, true); }

}  // namespace racer::engine
