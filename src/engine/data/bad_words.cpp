#include "engine/data/bad_words.h"

#include <unicode/brkiter.h>
#include <unicode/normalizer2.h>

#include <sstream>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/authored.h"

namespace racer::engine {
namespace {

// Letters of scripts that separate words with spaces.
bool IsLetter(char16_t c) {
  return (c >= u'a' && c <= u'z') || (c >= 0xDF && c <= 0x24F && c != 0xF7) ||
         (c >= 0x430 && c <= 0x52F);
}

// Chinese and Japanese do not separate words.
bool IsEastern(char16_t c) { return (c >= 0x3040 && c < 0x3100) || (c >= 0x3400 && c < 0xA000); }

// Normalizes the text to what a reader sees: ignores case, letter width and invisible characters,
// and combines accents with their letters.
icu::UnicodeString Fold(std::string_view text) {
  const icu::UnicodeString dotAbove(u'\u0307');  // remains when the Turkish İ becomes an i
  UErrorCode error = U_ZERO_ERROR;
  const auto* const fold = icu::Normalizer2::getNFKCCasefoldInstance(error);
  const auto source =
      icu::UnicodeString::fromUTF8({text.data(), static_cast<std::int32_t>(text.size())});
  icu::UnicodeString folded = fold ? fold->normalize(source, error) : source;
  return folded.findAndReplace(dotAbove, {});
}

struct BadWord {
  icu::UnicodeString text;
  bool isOftenHarmless = false;
  // Harmless words that contain the bad word, and its offset in them.
  std::vector<std::pair<icu::UnicodeString, int>> holders;
};

// Indices of bad words by first letter. Speeds up loading, because there are thousands of bad and
// harmless words.
using WordsByFirstLetter = std::unordered_multimap<char16_t, std::size_t>;

void AddHarmlessWord(const icu::UnicodeString& harmless, const WordsByFirstLetter& beginnings,
                     std::vector<BadWord>& words) {
  for (int at = 0; at < harmless.length(); ++at) {
    const auto [first, last] = beginnings.equal_range(harmless[at]);
    for (auto entry = first; entry != last; ++entry) {
      BadWord& word = words[entry->second];
      if (harmless.compare(at, word.text.length(), word.text) == 0)
        word.holders.emplace_back(harmless, at);
    }
  }
}

std::vector<BadWord> LoadWords() {
  const std::string text = ReadAssetFile("bad_words.txt").value_or(std::string());
  if (text.empty()) LogError("bad_words.txt is missing");
  std::vector<BadWord> words;
  WordsByFirstLetter beginnings;
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) {
    if (line.empty() || line[0] == '#') continue;
    if (line[0] == '+') {
      AddHarmlessWord(Fold(std::string_view(line).substr(1)), beginnings, words);
      continue;
    }
    const bool isMarked = line[0] == '=';
    words.push_back({Fold(std::string_view(line).substr(isMarked)), isMarked, {}});
    beginnings.emplace(words.back().text.charAt(0), words.size() - 1);
  }
  return words;
}

class FoldedText {
 public:
  explicit FoldedText(std::string_view source) : text(Fold(source)) {}

  bool Holds(const BadWord& bad, bool isWholeMeant) {
    const icu::UnicodeString& word = bad.text;
    for (int at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) {
      if (IsEastern(word[0])                  ? IsWholeEastern(at, at + word.length())
          : isWholeMeant && IsLetter(word[0]) ? IsWhole(at, at + word.length())
                                              : !IsPartOfHarmless(bad, at))
        return true;
    }
    return false;
  }

 private:
  bool IsPartOfHarmless(const BadWord& bad, int at) const {
    return std::ranges::any_of(bad.holders, [&](const auto& holder) {
      const auto& [harmless, place] = holder;
      return at >= place && text.compare(at - place, harmless.length(), harmless) == 0;
    });
  }
  // Needs no check of the range, because charAt never returns a letter outside the text.
  bool IsWhole(int begin, int end) const {
    return !IsLetter(text.charAt(begin - 1)) && !IsLetter(text.charAt(end));
  }
  // A curse inside a harmless word does not count: the Chinese for "mum's" contains one, and so
  // does the Japanese for "so quickly". Finds the boundaries of words with a dictionary, because
  // there are no spaces.
  bool IsWholeEastern(int begin, int end) {
    if (!words) {
      UErrorCode error = U_ZERO_ERROR;
      words.reset(icu::BreakIterator::createWordInstance(icu::Locale::getRoot(), error));
      if (!words) return true;
      words->setText(text);
    }
    return words->isBoundary(begin) && words->isBoundary(end);
  }

  const icu::UnicodeString text;
  std::unique_ptr<icu::BreakIterator> words;
};

bool HasBadWord(std::string_view text, bool isName) {
  static Authored<std::vector<BadWord>> words(&LoadWords);
  FoldedText folded(text);
  return std::ranges::any_of(words.Get(), [&](const BadWord& word) {
    return folded.Holds(word, !isName || word.isOftenHarmless);
  });
}

}  // namespace

bool HasBadWord(std::string_view text) { return HasBadWord(text, false); }
bool HasBadWordInName(std::string_view name) { return HasBadWord(name, true); }

}  // namespace racer::engine
