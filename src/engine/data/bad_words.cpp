#include "engine/data/bad_words.h"

#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/text/utf8.h"

namespace racer::engine {
namespace {

// Capitals of the Latin and Cyrillic alphabets; whatever the machine's language.
char32_t ToLower(char32_t c) {
  const auto isIn = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
  if (c == U'İ') return U'i';
  if (isIn(U'A', U'Z') || (isIn(0xC0, 0xDE) && c != 0xD7) || isIn(0x410, 0x42F)) return c + 32;
  if (isIn(0x400, 0x40F)) return c + 80;
  const bool isOddCapital = isIn(0x139, 0x148) || isIn(0x179, 0x17E);
  if (isIn(0x100, 0x17F) && c % 2 == (isOddCapital ? 1 : 0)) return c + 1;
  return c;
}

// Letters of alphabets that part their words.
bool IsLetter(char32_t c) {
  return (c >= U'a' && c <= U'z') || (c >= 0xDF && c <= 0x24F && c != 0xF7) ||
         (c >= 0x430 && c <= 0x52F);
}

std::u32string Fold(std::string_view text) {
  std::u32string folded;
  for (std::size_t offset = 0; offset < text.size();) {
    folded += ToLower(NextCharacter(text, offset));
  }
  return folded;
}

std::vector<std::u32string> LoadWords() {
  const std::string text = ReadAssetFile("bad_words.txt").value_or(std::string());
  if (text.empty()) LogError("bad_words.txt is missing");
  std::vector<std::u32string> words;
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) {
    if (!line.empty() && line[0] != '#') words.push_back(Fold(line));
  }
  return words;
}

bool Holds(const std::u32string& text, const std::u32string& word) {
  for (std::size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
    const std::size_t end = at + word.size();
    const bool isWhole =
        (at == 0 || !IsLetter(text[at - 1])) && (end == text.size() || !IsLetter(text[end]));
    if (isWhole || !IsLetter(word[0])) return true;
  }
  return false;
}

}  // namespace

bool HasBadWord(std::string_view text) {
  static const std::vector<std::u32string> words = LoadWords();
  const std::u32string folded = Fold(text);
  return std::any_of(words.begin(), words.end(),
                     [&](const std::u32string& word) { return Holds(folded, word); });
}

}  // namespace racer::engine
