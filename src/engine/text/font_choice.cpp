#include <fontconfig/fontconfig.h>

#include <future>
#include <unordered_set>

#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/localisation.h"
#include "engine/text/font.h"

namespace racer::engine {
namespace {

constexpr const char* EmojiFont = "fonts/NotoColorEmoji.ttf";
// Letters of other alphabets are always bold, because lighter letters look thin beside the main
// font.
constexpr const char* LettersFont = "fonts/NotoSans-Bold.ttf";
constexpr char32_t FirstEmoji = 0x2000;

const char* HouseFont(FontWeight weight) {
  return weight == FontWeight::Bold ? "fonts/Quicksand-Bold.ttf" : "fonts/Quicksand-Medium.ttf";
}

// Opens each file only once.
const Font& Open(const std::string& file, int index = 0) {
  static std::map<std::pair<std::string, int>, std::unique_ptr<Font>> opened;
  std::unique_ptr<Font>& font = opened[{file, index}];
  if (!font) font = std::make_unique<Font>(file, index);
  return *font;
}

const Font& OpenAsset(const char* name) {
  const auto file = FindAssetFile(name);
  if (!file) throw std::runtime_error(fmt::format("the font {} is missing", name));
  return Open(file->string());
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

struct InstalledFont {
  std::string file;
  int index = 0;
};

// Returns the installed font that matches best, if any. It may lack the character. Can be called on
// any thread.
std::optional<InstalledFont> FindInstalled(const char* family, FontWeight weight,
                                           char32_t character) {
  const Pattern wish(FcPatternCreate());
  FcPatternAddString(wish.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family));
  FcPatternAddInteger(wish.get(), FC_WEIGHT,
                      weight == FontWeight::Bold ? FC_WEIGHT_BOLD : FC_WEIGHT_MEDIUM);
  FcCharSet* characters = FcCharSetCreate();
  FcCharSetAddChar(characters, character);
  FcPatternAddCharSet(wish.get(), FC_CHARSET, characters);
  FcCharSetDestroy(characters);
  FcConfigSubstitute(nullptr, wish.get(), FcMatchPattern);
  FcDefaultSubstitute(wish.get());
  FcResult result;
  const Pattern found(FcFontMatch(nullptr, wish.get(), &result));
  FcChar8* file = nullptr;
  int index = 0;
  if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch) return {};
  FcPatternGetInteger(found.get(), FC_INDEX, 0, &index);
  return InstalledFont{reinterpret_cast<const char*>(file), index & 0xFFFF};
}

// The installed East Asian fonts, indexed by FontWeight. Finding them takes a whole frame. The
// search therefore starts with the first text of any kind, on a separate thread.
using EastAsianFonts = std::shared_future<std::array<std::optional<InstalledFont>, 2>>;
EastAsianFonts FindEastAsianFonts() {
  return std::async(std::launch::async,
                    [family = EastAsianFont()] {
                      return std::array{FindInstalled(family, FontWeight::Medium, U'人'),
                                        FindInstalled(family, FontWeight::Bold, U'人')};
                    })
      .share();
}

// Logs that the characters of an alphabet are shown as empty boxes, about once per alphabet.
void WarnMissing(char32_t character) {
  static std::unordered_set<char32_t> warned;
  if (warned.insert(character >> 12).second) {
    LogWarning(fmt::format("No font is installed for characters such as U+{:04X}",
                           static_cast<std::uint32_t>(character)));
  }
}

// The fonts for texts of one weight, the preferred ones first.
class FontChain {
 public:
  FontChain(FontWeight weight, EastAsianFonts eastAsian)
      : weight(weight),
        eastAsian(std::move(eastAsian)),
        fonts{&OpenAsset(HouseFont(weight)), &OpenAsset(EmojiFont), &OpenAsset(LettersFont)} {}

  const Font& Find(char32_t character) {
    const Font*& font = character < common.size() ? common[character] : others[character];
    if (!font) font = Choose(character);
    return *font;
  }
  const Font& GetEmoji() const { return *fonts[1]; }

 private:
  const Font* Choose(char32_t character) {
    for (const Font* font : fonts) {
      // Does not take digits from the emoji font, because its digits are only meant as parts of
      // keycap emoji.
      const bool isWrongForm = font == fonts[1] && character < FirstEmoji;
      if (!isWrongForm && font->Has(character)) return font;
    }
    if (eastAsian.valid()) {
      const auto found = std::exchange(eastAsian, {}).get()[static_cast<std::size_t>(weight)];
      if (const Font* font = Add(found, character)) return font;
    }
    if (const Font* font = Add(FindInstalled(EastAsianFont(), weight, character), character))
      return font;
    WarnMissing(character);
    return fonts.front();
  }

  const Font* Add(const std::optional<InstalledFont>& found, char32_t character) {
    const Font* font = found ? &Open(found->file, found->index) : nullptr;
    if (!font || !font->Has(character)) return nullptr;
    fonts.push_back(font);
    return font;
  }

  FontWeight weight;
  EastAsianFonts eastAsian;  // empty after its first use
  std::vector<const Font*> fonts;
  std::array<const Font*, 256> common{};
  std::unordered_map<char32_t, const Font*> others;
};

std::array<FontChain, 2> MakeChains() {
  const EastAsianFonts eastAsian = FindEastAsianFonts();
  return {FontChain(FontWeight::Medium, eastAsian), FontChain(FontWeight::Bold, eastAsian)};
}

FontChain& Chain(FontWeight weight) {
  static std::array chains = MakeChains();
  static const Language* language = &Localisation::Instance().GetLanguage();
  const Language* current = &Localisation::Instance().GetLanguage();
  if (std::exchange(language, current) != current) {
    chains = MakeChains();
  }
  return chains[static_cast<std::size_t>(weight)];
}

}  // namespace

const Font& FindFont(char32_t character, FontWeight weight) {
  return Chain(weight).Find(character);
}

const Font& GetEmojiFont() { return Chain(FontWeight::Bold).GetEmoji(); }

}  // namespace racer::engine
