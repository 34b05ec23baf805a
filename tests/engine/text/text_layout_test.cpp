/*
 * Lays out strings in boxes of a given size, without a scene, and checks where lines break, how
 * characters are counted, in which order they stand and when they shrink or are cut. Arrange sets
 * the text and its format and then places it in the box; Measure gives the size of a text that was
 * only set. ReadLines and ReadFromTheLeft turn a layout back into strings, so that the
 * expectations can be read as text. Characters are graphemes that hold byte offsets into the UTF-8
 * text.
 */
#include "engine/text/text_layout.h"

#include <gmock/gmock.h>

#include "engine/data/localisation.h"
#include "engine/text/utf8.h"

namespace racer::engine {
namespace {

using testing::ElementsAre;

// The text must be set before the box is applied, as the lines are made from both.
TextLayout Arrange(std::string_view text, const TextFormat& format, Vector2 box) {
  TextLayout layout;
  layout.Set(text, format);
  layout.Arrange({0, 0, box.x, box.y});
  return layout;
}

// Returns the visible text of each line.
std::vector<std::string> ReadLines(const TextLayout& layout) {
  std::vector<std::string> lines;
  for (const TextLine& line : layout.GetLines()) {
    std::string text;
    // A line holds a range of character indices whose end is exclusive, while the text is cut by
    // bytes, so each character is turned into its own byte range.
    for (std::uint32_t i = line.first; i < line.end; ++i) {
      const std::uint32_t start = layout.GetCharacters()[i].start;
      text += layout.GetText().substr(start, layout.GetEnd(i) - start);
    }
    while (text.ends_with(' ') || text.ends_with('\n')) text.pop_back();
    // The ellipsis is added here as a mark for a cut line; it is not read from the layout.
    lines.push_back(line.isCut ? text + "…" : text);
  }
  return lines;
}

// Turns fits off, so that a narrow box gives more lines and not smaller letters.
TextFormat Wrapping() { return {.size = 30, .wraps = true, .fits = false}; }

TEST(TextLayoutTest, BreaksLinesWhereTheScriptAllowsIt) {
  const auto lines = [](std::string_view text, float width) {
    // The height of 1000 leaves room for the lines, so the width alone decides the breaks.
    return ReadLines(Arrange(text, Wrapping(), {width, 1000}));
  };
  EXPECT_THAT(lines("Race to the line", 130), ElementsAre("Race to", "the line"));
  EXPECT_THAT(lines("One\n\nTwo", 1000), ElementsAre("One", "", "Two"));
  EXPECT_THAT(lines("Player_10000001", 180), ElementsAre("Player_", "10000001"));
  // The underscore allows a break in a player name, but a face made of signs has to stay whole.
  EXPECT_THAT(lines("So close ^_^", 170), ElementsAre("So close", "^_^"));
  // Chinese breaks between any two characters, but not before a comma or a full stop.
  EXPECT_THAT(lines("点击屏幕，继续游戏。", 125), ElementsAre("点击屏", "幕，继续", "游戏。"));
  EXPECT_THAT(lines("친구를 초대하세요", 160), ElementsAre("친구를", "초대하세요"));
  // A word that is longer than a line is split.
  EXPECT_THAT(lines("Hippopotamus", 100).size(), testing::Gt(1u));

  // The language decides how Japanese is broken: here the breaks fall between phrases. It is
  // shared by the whole process, so it is set back to English at the end for the tests that
  // follow.
  Localisation::Instance().SetLanguage("ja");
  EXPECT_THAT(lines("準備はいい？", 160), ElementsAre("準備は", "いい？"));
  EXPECT_THAT(lines("選んでください", 190), ElementsAre("選んで", "ください"));
  // A phrase that is longer than a line is split, but not before a full stop.
  EXPECT_THAT(lines("あいさつ。", 125), ElementsAre("あいさ", "つ。"));
  Localisation::Instance().SetLanguage("en");
}

TEST(TextLayoutTest, CountsGraphemesAsCharacters) {
  // The UTF-16 counts add up code units: the family is three emoji of 2 units and two joiners of
  // 1, which makes 8, and each flag is two letters of 2 units. The last text is split in two
  // literals because the a would otherwise be read as part of the hex number; its broken byte
  // counts as one character.
  const struct {
    const char* text;
    std::size_t characters;
    int utf16;
  } cases[] = {{"Pip", 3, 3},
               {"e\u0301", 1, 2},
               {"战队", 2, 2},
               {"🦊!", 2, 3},
               {"👨‍👩‍👧", 1, 8},
               {"🇩🇪🇫🇷", 2, 8},
               {"👍🏽❤️", 2, 6},
               {"\xff"
                "a",
                2, 2}};
  for (const auto& [text, characters, utf16] : cases) {
    EXPECT_EQ(Arrange(text, {}, {1000, 100}).GetCharacters().size(), characters) << text;
    EXPECT_EQ(CountUtf16(text), utf16) << text;
  }
  // The fox takes 2 units, so a limit of 2 has room for the a alone, and a limit of 3 fits both.
  EXPECT_EQ(TakeUtf16("a🦊b", 2), "a");
  EXPECT_EQ(TakeUtf16("a🦊b", 3), "a🦊");
}

TEST(TextLayoutTest, RightToLeftNameKeepsSentenceOrder) {
  // Shapes the parts one by one and joins their glyphs. If a name changed the order of the words
  // around it, the sentence shaped as a whole would differ from its parts.
  const auto shape = [](std::initializer_list<std::string_view> parts) {
    std::vector<std::uint32_t> glyphs;
    for (const std::string_view part : parts) {
      std::vector<ShapedGlyph> shaped;
      ShapeText(part, FontWeight::Medium, shaped);
      for (const ShapedGlyph& glyph : shaped) glyphs.push_back(glyph.glyph);
    }
    return glyphs;
  };
  // The last name starts with a sign that forces right-to-left order, whose effect must not reach
  // the words after the name.
  for (const std::string name : {"שלום", "دود", "דוד כהן", "\u202EannA"}) {
    EXPECT_EQ(shape({name + " wins!"}), shape({name, " wins!"})) << name;
    EXPECT_EQ(shape({"Go, " + name + ", go!"}), shape({"Go, ", name, ", go!"})) << name;
  }
}

// Returns the characters of a line in visual order, from left to right.
std::string ReadFromTheLeft(std::string_view text) {
  const TextLayout layout = Arrange(text, {}, {1000, 100});
  // The map sorts by the left edge of each character. Two characters at the same x would replace
  // one another, so a missing letter in the result can also mean that places coincide.
  std::map<float, std::string> places;
  for (std::size_t i = 0; i < layout.GetCharacters().size(); ++i) {
    const TextCharacter& character = layout.GetCharacters()[i];
    places[character.x] =
        layout.GetText().substr(character.start, layout.GetEnd(i) - character.start);
  }
  std::string read;
  for (const auto& [x, letter] : places) read += letter;
  return read;
}

TEST(TextLayoutTest, OrdersBidirectionalText) {
  // A sentence with Latin words runs from the left even if it starts with a Hebrew name; one
  // without them runs from the right. Numbers such as 12:30 keep their own order in both.
  const std::pair<const char*, const char*> cases[] = {
      {"דוד כהן", "ןהכ דוד"},
      {"דוד כהן wins!", "ןהכ דוד wins!"},
      {"Go, דוד כהן, go!", "Go, ןהכ דוד, go!"},
      {"כן! 🦊", "🦊 !ןכ"},
      {"דוד 12:30 כן", "ןכ 12:30 דוד"},
      {"רק 50% היום", "םויה 50% קר"},
  };
  for (const auto& [written, seen] : cases) EXPECT_EQ(ReadFromTheLeft(written), seen);

  TextLayout layout = Arrange("אב", {}, {1000, 100});
  EXPECT_GT(layout.GetCaret(0).x, layout.GetCaret(2).x);
  // Each Hebrew letter takes 2 bytes, so these are the places before, between and after the two
  // letters. A caret turned into a point and back must give the same offset.
  for (const std::uint32_t offset : {0, 2, 4}) {
    const CaretPlace caret = layout.GetCaret(offset);
    EXPECT_EQ(layout.FindOffset({caret.x, caret.bottom + 1}), offset);
  }
}

TEST(TextLayoutTest, EveryScriptHasAFont) {
  const TextLayout layout = Arrange("aж战한🦊ก", {}, {1000, 100});
  std::set<const Font*> fonts;
  for (const TextGlyph& glyph : layout.GetGlyphs()) {
    // Glyph 0 is what a font gives for a character it lacks.
    EXPECT_NE(glyph.glyph, 0u);
    fonts.insert(glyph.font);
  }
  EXPECT_EQ(fonts.size(), 5u);  // Chinese and Korean share one
}

TEST(TextLayoutTest, ShrinksToSeventyPercentThenCuts) {
  const TextFormat format{.size = 40};
  TextLayout layout;
  layout.Set("Silver League", format);
  // The width at full size is the measure for the parts below: 0.8 of it gives a scale of 0.8 with
  // the text whole, and 0.5 stops at 0.7 and cuts the rest.
  const float width = layout.Measure().x;
  const auto arranged = [&](float part) {
    return Arrange("Silver League", format, {width * part, 48});
  };
  EXPECT_EQ(arranged(1).GetScale(), 1);
  EXPECT_NEAR(arranged(0.8f).GetScale(), 0.8f, 0.01f);
  EXPECT_THAT(ReadLines(arranged(0.8f)), ElementsAre("Silver League"));
  EXPECT_FLOAT_EQ(arranged(0.5f).GetScale(), 0.7f);
  EXPECT_THAT(ReadLines(arranged(0.5f)), ElementsAre("Silver L…"));
  for (const auto& [number, room] : {std::pair("$1,999,999.99", 140), {"5d 3h", 55}}) {
    // ReadLines adds an ellipsis to a cut line, so equal text proves that the amount is shown in
    // full.
    EXPECT_THAT(ReadLines(Arrange(number, format, {room, 48})), ElementsAre(number));
  }
  EXPECT_FLOAT_EQ(Arrange("Player_10000001", format, {100, 48}).GetScale(), 0.7f);
  // The box has room for one line, so the part after the line break is dropped and the first line
  // counts as cut.
  EXPECT_THAT(ReadLines(Arrange("Silver\nLeague", format, {width, 48})), ElementsAre("Silver…"));
  // A text that was shrunk to fit must not be cut because of rounding.
  for (float room = 226; room < 320; room += 0.25f) {
    EXPECT_FALSE(Arrange("Player_10000001", format, {room, 48}).GetLines().front().isCut) << room;
  }
  // A paragraph shrinks until its lines fit the height, too.
  const TextFormat paragraph{.size = 40, .wraps = true};
  const std::string text = "Each athlete runs until the line and then rests a while";
  EXPECT_LT(Arrange(text, paragraph, {400, 120}).GetScale(), 1);
  // In this smaller box shrinking is not enough, so the last line that remains is marked as cut.
  EXPECT_TRUE(Arrange(text, paragraph, {300, 50}).GetLines().back().isCut);
}

TEST(TextLayoutTest, HandlesBoxesWithoutRoom) {
  for (const char* text : {"", "\n", "Race\n", "Race\n\n", "to\nrace"}) {
    // A negative side stands for a box whose margins are larger than its parent.
    for (const float side : {-50.f, 0.f, 10.f}) {
      for (const bool wraps : {false, true}) {
        const TextLayout layout = Arrange(text, {.size = 30, .wraps = wraps}, {side, side});
        for (const TextGlyph& glyph : layout.GetGlyphs()) {
          // Each glyph must point to a character that exists. For the empty text there are none,
          // so a single glyph would fail.
          EXPECT_LT(glyph.character, layout.GetCharacters().size()) << text << side << wraps;
        }
      }
    }
  }
}

TEST(TextLayoutTest, MarkupAppliesOnlyIfEnabled) {
  const TextFormat plain{.size = 30}, marked{.size = 30, .hasMarkup = true};
  EXPECT_EQ(Arrange("<size=99>Pip", plain, {1000, 100}).GetText(), "<size=99>Pip");
  const struct {
    // Unknown tags and lone signs stay as they are written, a sprite becomes the text of its icon,
    // and EscapeMarkup keeps a tag in a name from taking effect.
    std::string source, shown;
  } cases[] = {{"<color=#ff0000>at</color> <b>me</b>", "at me"},
               {"<allcaps>Straße</allcaps> ok", "STRASSE ok"},
               {"1 < 2 > 0 <unknown>", "1 < 2 > 0 <unknown>"},
               {"<sprite=icon_item_201_large>5", "🪙5"},
               {"by " + EscapeMarkup("<size=99>Pip<"), "by <size=99>Pip<"}};
  for (const auto& [source, shown] : cases) {
    EXPECT_EQ(Arrange(source, marked, {1000, 100}).GetText(), shown);
  }
  const TextLayout layout =
      Arrange("a<size=60>b</size>c<link=\"bubble://x\">d</link>", marked, {1000, 100});
  EXPECT_THAT(layout.GetLinks(), ElementsAre("bubble://x"));
  const auto& characters = layout.GetCharacters();
  // The b has twice the size of the a, 60 to 30; the margin of 1.5 allows for the different shapes
  // of the letters.
  EXPECT_GT(characters[1].width, 1.5f * characters[0].width);
  // A span holds the index of its link in GetLinks, or -1 if it has none.
  EXPECT_EQ(layout.GetSpans()[characters[3].span].link, 0);
  EXPECT_EQ(layout.GetSpans()[characters[2].span].link, -1);
}

TEST(TextLayoutTest, TabularDigitsKeepWidthOfClocks) {
  TextLayout layout;
  const auto width = [&](const char* text, bool hasCells) {
    layout.Set(text, {.hasTabularDigits = hasCells});
    return layout.Measure().x;
  };
  // Shows first that the plain digits of the font differ in width, as the equality below would
  // prove nothing otherwise.
  EXPECT_NE(width("11:11", false), width("08:40", false));
  EXPECT_FLOAT_EQ(width("11:11", true), width("08:40", true));
}

}  // namespace
}  // namespace racer::engine
