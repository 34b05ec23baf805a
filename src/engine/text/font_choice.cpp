#include <fontconfig/fontconfig.h>

#include "engine/data/localisation.h"
#include "engine/text/font.h"

namespace racer::engine {
namespace {

constexpr const char* EmojiFont = "Noto Color Emoji";
constexpr const char* LettersFont = "Noto Sans";
constexpr char32_t FirstEmoji = 0x2000;

// The files of the lighter weight name their family after it.
const char* HouseFont(FontWeight weight) {
  return weight == FontWeight::Bold ? "Quicksand" : "Quicksand Medium";
}

struct PatternRelease {
  void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};
using Pattern = std::unique_ptr<FcPattern, PatternRelease>;

const char* EastAsianFont() {
  const std::string_view language = Localisation::Instance().GetLanguage().fileCode;
  if (language == "tw") return "Noto Sans CJK TC";
  if (language == "jp") return "Noto Sans CJK JP";
  if (language == "kr") return "Noto Sans CJK KR";
  return "Noto Sans CJK SC";
}

// Opens each file once, whatever names led to it.
const Font* Open(FcPattern* found) {
  static std::map<std::pair<std::string, int>, std::unique_ptr<Font>> opened;
  FcChar8* file = nullptr;
  int index = 0;
  if (!found || FcPatternGetString(found, FC_FILE, 0, &file) != FcResultMatch) return nullptr;
  FcPatternGetInteger(found, FC_INDEX, 0, &index);
  std::unique_ptr<Font>& font = opened[{reinterpret_cast<const char*>(file), index & 0xFFFF}];
  if (!font) font = std::make_unique<Font>(reinterpret_cast<const char*>(file), index & 0xFFFF);
  return font.get();
}

// The installed font nearest to the wish; with a character, one that has it if there is any.
const Font* Match(const char* family, FontWeight weight, char32_t character = 0) {
  const Pattern wish(FcPatternCreate());
  FcPatternAddString(wish.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family));
  FcPatternAddInteger(wish.get(), FC_WEIGHT,
                      weight == FontWeight::Bold ? FC_WEIGHT_BOLD : FC_WEIGHT_MEDIUM);
  if (character) {
    FcCharSet* characters = FcCharSetCreate();
    FcCharSetAddChar(characters, character);
    FcPatternAddCharSet(wish.get(), FC_CHARSET, characters);
    FcCharSetDestroy(characters);
  }
  FcConfigSubstitute(nullptr, wish.get(), FcMatchPattern);
  FcDefaultSubstitute(wish.get());
  FcResult result;
  const Pattern found(FcFontMatch(nullptr, wish.get(), &result));
  const Font* font = Open(found.get());
  if (!font) throw std::runtime_error("no font is installed");
  return font;
}

// The fonts that show texts of one weight, the preferred ones first.
class FontChain {
 public:
  explicit FontChain(FontWeight weight) : weight(weight) {
    fonts = {Match(HouseFont(weight), weight), Match(EmojiFont, weight),
             // The other alphabets are always bold: lighter they look thin beside the house font.
             Match(LettersFont, FontWeight::Bold), Match(EastAsianFont(), weight)};
  }

  const Font& Find(char32_t character) {
    const Font*& font = character < common.size() ? common[character] : others[character];
    if (!font) font = Choose(character);
    return *font;
  }
  const Font& GetEmoji() const { return *fonts[1]; }

 private:
  const Font* Choose(char32_t character) {
    for (const Font* font : fonts) {
      // The emoji font has digits too, for key caps.
      const bool isWrongForm = font == fonts[1] && character < FirstEmoji;
      if (!isWrongForm && font->Has(character)) return font;
    }
    const Font* another = Match(LettersFont, weight, character);
    if (!another->Has(character)) return fonts.front();
    fonts.push_back(another);
    return another;
  }

  FontWeight weight;
  std::vector<const Font*> fonts;
  std::array<const Font*, 256> common{};
  std::unordered_map<char32_t, const Font*> others;
};

FontChain& Chain(FontWeight weight) {
  static std::array chains{FontChain(FontWeight::Medium), FontChain(FontWeight::Bold)};
  static const Language* language = &Localisation::Instance().GetLanguage();
  const Language* current = &Localisation::Instance().GetLanguage();
  if (std::exchange(language, current) != current) {
    chains = {FontChain(FontWeight::Medium), FontChain(FontWeight::Bold)};
  }
  return chains[static_cast<std::size_t>(weight)];
}

}  // namespace

const Font& FindFont(char32_t character, FontWeight weight) {
  return Chain(weight).Find(character);
}

const Font& GetEmojiFont() { return Chain(FontWeight::Bold).GetEmoji(); }

}  // namespace racer::engine
