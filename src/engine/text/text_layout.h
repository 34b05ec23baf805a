#pragma once

#include <limits>

#include "engine/text/direction.h"
#include "engine/text/language_rules.h"
#include "engine/text/markup.h"
#include "engine/text/shaping.h"

namespace racer::engine {

struct Language;

enum class TextAlignment {
  TopLeft,
  Top,
  TopRight,
  Left,
  Center,
  Right,
  BottomLeft,
  Bottom,
  BottomRight
};
BOOST_DESCRIBE_ENUM(TextAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom,
                    BottomRight)

// Everything beside the text itself that decides where its glyphs stand.
struct TextFormat {
  float size = 34;
  FontWeight weight = FontWeight::Medium;
  float lineHeight = 1.2f;  // times the size
  TextAlignment alignment = TextAlignment::Left;
  bool wraps = false;
  bool fits = true;            // too long for its box: shrinks to 70 %, then is cut with "…"
  bool hasDigitCells = false;  // digits of equal width, for running clocks
  bool hasMarkup = false;

  friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

// What a reader counts as one character; a joined emoji is one.
struct TextCharacter {
  std::uint32_t start = 0;  // its offset in the shown text
  std::uint32_t firstGlyph = 0;
  int span = -1;      // index into the spans of the markup
  float advance = 0;  // at size 1
  bool isBlank = false;
  LineStart lineStart = LineStart::Never;
  Direction direction = Direction::Rightwards;
  // As arranged.
  int line = -1;  // -1: cut away
  float x = 0, width = 0;
};

struct TextLine {
  std::uint32_t first = 0, end = 0;  // characters
  float x = 0, width = 0;
  float baseline = 0, bottom = 0, height = 0;
  float size = 0;  // of its largest character
  bool isCut = false;
};

struct TextGlyph {
  const Font* font;
  std::uint32_t glyph;
  std::uint32_t character;
  Vector2 position;  // of the pen
  float size;
};

// Where a typing mark stands.
struct CaretPlace {
  float x = 0, bottom = 0, height = 0;
  int line = 0;
};

// Sets a text into lines within a box. Does again only what a change asks for, and keeps its memory
// for the next text.
class TextLayout {
 public:
  static constexpr float Unlimited = std::numeric_limits<float>::infinity();

  // False when nothing has changed.
  bool Set(std::string_view source, const TextFormat& format);
  // The size that the whole text takes when lines may be this wide; nothing for an empty text.
  Vector2 Measure(float width = Unlimited);
  void Arrange(const Rect& box);

  const std::string& GetText() const { return marked.text; }  // as shown, without tags
  const std::vector<TextSpan>& GetSpans() const { return marked.spans; }
  const std::vector<std::string>& GetLinks() const { return marked.links; }
  // As arranged last.
  const std::vector<TextCharacter>& GetCharacters() const { return characters; }
  const std::vector<TextLine>& GetLines() const { return lines; }
  const std::vector<TextGlyph>& GetGlyphs() const { return glyphs; }
  float GetScale() const { return scale; }  // below 1 when shrunk

  // The end of a character in the shown text.
  std::uint32_t GetEnd(std::size_t character) const;
  // The mark before the character that starts at the offset, or behind the last one.
  CaretPlace GetCaret(std::uint32_t offset) const;
  // The offset between two characters that is nearest to a point.
  std::uint32_t FindOffset(Vector2 point) const;

 private:
  void Shape();
  void ShapeStretch(std::string_view text, std::size_t start, std::size_t end, int span);
  void FindCharacters(std::size_t firstGlyph, int span);
  float GetSize(const TextCharacter& character) const;
  float GetWidth(const TextCharacter& character) const;
  bool IsLineEnd(const TextCharacter& character) const;

  void FindBreaks();
  // Fills the lines; false when a word or phrase had to be split.
  bool BreakLines(float width);
  // With the character that no line from the first one can hold, or before it.
  std::size_t FindLineStart(std::size_t first, std::size_t tooFar);
  void AddLine(std::size_t first, std::size_t end);
  Vector2 GetLinesSize() const;  // at full scale
  void Shrink(Vector2 box);
  void Cut(Vector2 box);
  void CutLine(TextLine& line, float width);
  void Place(const Rect& box);
  void PlaceLine(int index, const Rect& box);
  // The characters of a line as they stand, from the left.
  void FindOrder(const TextLine& line, std::vector<std::uint32_t>& order) const;
  void PlaceGlyphs(std::uint32_t character, float x, float y);

  std::string source;
  TextFormat format;
  const Language* language = nullptr;
  MarkedText marked;
  std::vector<Direction> directions;  // none when all runs to the right
  std::vector<std::uint32_t> order;   // of the line that is being placed
  std::vector<ShapedGlyph> shaped;
  std::vector<LineBreak> breaks;
  bool knowsBreaks = false;
  std::vector<TextCharacter> characters;
  std::vector<TextLine> lines, measuredLines;
  std::vector<TextGlyph> glyphs;
  float scale = 1;
  float measuredWidth = -1;
  Vector2 measuredSize{0};
};

}  // namespace racer::engine
