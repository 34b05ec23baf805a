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

// Everything but the text itself that determines the positions of its glyphs.
struct TextFormat {
  float size = 34;
  FontWeight weight = FontWeight::Medium;
  float lineHeight = 1.2f;  // as a multiple of the text's size
  TextAlignment alignment = TextAlignment::Left;
  bool wraps = false;
  bool fits = true;  // if too long for its box, shrinks to 70 % and is then cut off with "…"
  bool hasTabularDigits = false;  // digits of equal width, for running clocks
  bool hasMarkup = false;

  friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

// A character as readers count them: a joined emoji is a single character.
struct TextCharacter {
  std::uint32_t start = 0;  // its offset in the shown text
  std::uint32_t firstGlyph = 0;
  int span = -1;      // index into the spans of the markup
  float advance = 0;  // at size 1
  bool isBlank = false;
  LineStart lineStart = LineStart::Never;
  Direction direction = Direction::Rightwards;
  // Set by Arrange:
  int line = -1;  // -1 if the character is cut off
  float x = 0, width = 0;
};

struct TextLine {
  std::uint32_t first = 0, end = 0;  // indices of characters
  float x = 0, width = 0;
  float baseline = 0, bottom = 0, height = 0;
  float size = 0;  // of the largest character in the line
  bool isCut = false;
};

struct TextGlyph {
  const Font* font;
  std::uint32_t glyph;
  std::uint32_t character;
  Vector2 position;  // the position of the pen for this glyph
  float size;
};

// The position of the caret.
struct CaretPlace {
  float x = 0, bottom = 0, height = 0;
  int line = 0;
};

// Lays out a text in lines within a box. After a change, repeats only the steps that it affects,
// and reuses its memory.
class TextLayout {
 public:
  static constexpr float Unlimited = std::numeric_limits<float>::infinity();

  // Returns false if nothing has changed.
  bool Set(std::string_view source, const TextFormat& format);
  // Returns the whole text's size if its lines may be this wide, or zero for an empty text.
  Vector2 Measure(float width = Unlimited);
  void Arrange(const Rect& box);

  const std::string& GetText() const { return marked.text; }  // as shown, without tags
  const std::vector<TextSpan>& GetSpans() const { return marked.spans; }
  const std::vector<std::string>& GetLinks() const { return marked.links; }
  // The results of the last Arrange.
  const std::vector<TextCharacter>& GetCharacters() const { return characters; }
  const std::vector<TextLine>& GetLines() const { return lines; }
  const std::vector<TextGlyph>& GetGlyphs() const { return glyphs; }
  float GetScale() const { return scale; }  // below 1 if shrunk

  // Returns the offset at which a character ends in the shown text.
  std::uint32_t GetEnd(std::size_t character) const;
  // Returns the position of the caret before the character at the offset, or after the last
  // character.
  CaretPlace GetCaret(std::uint32_t offset) const;
  // Returns the offset between two characters that is nearest to a point.
  std::uint32_t FindOffset(Vector2 point) const;

 private:
  void Shape();
  void ShapeSpan(std::string_view text, std::size_t start, std::size_t end, int span);
  void FindCharacters(std::size_t firstGlyph, int span);
  float GetSize(const TextCharacter& character) const;
  float GetWidth(const TextCharacter& character) const;
  bool IsLineEnd(const TextCharacter& character) const;

  void FindBreaks();
  // Fills the lines. Returns false if a word or phrase had to be split.
  bool BreakLines(float width);
  // Returns the character at which the next line starts, if the line that starts at `first` has no
  // room for the character `tooFar`.
  std::size_t FindLineStart(std::size_t first, std::size_t tooFar);
  void AddLine(std::size_t first, std::size_t end);
  Vector2 GetLinesSize() const;  // before the text is shrunk
  void Shrink(Vector2 box);
  void Cut(Vector2 box);
  void CutLine(TextLine& line, float width);
  void Place(const Rect& box);
  void PlaceLine(int index, const Rect& box);
  // Finds the order of a line's characters from left to right.
  void FindOrder(const TextLine& line, std::vector<std::uint32_t>& order) const;
  void PlaceGlyphs(std::uint32_t character, float x, float y);

  std::string source;
  TextFormat format;
  const Language* language = nullptr;
  MarkedText marked;
  std::vector<Direction> directions;  // empty if all text runs to the right
  std::vector<std::uint32_t> order;   // of the characters in the line that is being placed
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
