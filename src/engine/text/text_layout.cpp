/*
 * Turns a string into lines of positioned glyphs within a box, where y grows upwards. Set shapes
 * the text into characters measured at size 1. Measure and Arrange break these characters into
 * lines, and Arrange then shrinks, cuts and places them. Line sizes stay unscaled until Place
 * multiplies them by the scale, so the steps before it compare them with the box divided by the
 * scale, or scale them on the spot. GetCaret and FindOffset read what the last Arrange left, so
 * Arrange has to follow a Set that returned true.
 */
#include "engine/text/text_layout.h"

#include <numeric>

#include "engine/data/localisation.h"

namespace racer::engine {
namespace {

// Scales are relative to the wanted size. Wrapped text tries 1, 0.9, 0.8 and 0.7 in turn.
constexpr float SmallestScale = 0.7f, SmallestNumberScale = 0.45f, ScaleStep = 0.1f;
constexpr float DigitCell = 0.6f;
// The distance from the middle of a line down to the main font's baseline, at size 1.
constexpr float Baseline = 0.375f;
// A box may be this much too small, because measured sizes get rounding errors.
constexpr float Tolerance = 0.5f;

// Shapes the ellipsis once per weight, on the first call. The weight's numeric value is the index,
// so the array must list the weights in the order of their enum.
const ShapedGlyph& Ellipsis(FontWeight weight) {
  static const auto shape = [](FontWeight wanted) {
    std::vector<ShapedGlyph> glyphs;
    ShapeText("…", wanted, glyphs);
    return glyphs.front();
  };
  static const std::array ellipses{shape(FontWeight::Medium), shape(FontWeight::Bold)};
  return ellipses[static_cast<std::size_t>(weight)];
}

// Whether the text is a number, price or time, such as "1,250,000", "$4.99" or "2d 13h".
bool IsNumber(std::string_view text) {
  return text.find_first_not_of("0123456789.,:/+-%'\" KMdhmsx$") == std::string_view::npos;
}

// Returns the x position of the caret before or after a character.
float GetSide(const TextCharacter& character, bool isBehind) {
  // Text that runs to the left begins at its right edge, so the two sides swap: the caret before
  // such a character is at x + width.
  const bool isRight = isBehind != (character.direction == Direction::Leftwards);
  return isRight ? character.x + character.width : character.x;
}

}  // namespace

bool TextLayout::Set(std::string_view newSource, const TextFormat& newFormat) {
  // The language is an input like the text and the format. After a switch of language, even an
  // unchanged text is shaped again.
  const Language* current = &Localisation::Instance().GetLanguage();
  if (newSource == source && newFormat == format && language == current) return false;
  source = newSource;
  format = newFormat;
  language = current;
  Shape();
  return true;
}

void TextLayout::Shape() {
  if (format.hasMarkup) {
    marked = ReadMarkup(source, format.size);
  } else {
    marked.text = source;
    marked.spans.clear();
    marked.links.clear();
  }
  shaped.clear();
  characters.clear();
  // Both caches depend on the old characters. A width of -1 matches no real request, so the next
  // Measure counts anew.
  knowsBreaks = false;
  measuredWidth = -1;
  FindDirections(marked.text, directions);
  // Brackets are mirrored just for the shaper, while marked.text keeps the original. Glyph offsets
  // are used to index marked.text, so both strings must have the same byte positions.
  const std::string mirrored =
      directions.empty() ? std::string() : MirrorBrackets(marked.text, directions);
  const std::string& text = directions.empty() ? marked.text : mirrored;
  const auto& spans = marked.spans;
  // A span reaches to the start of the next one, and the text before the first span gets the index
  // -1. With a single span at 3 in a text of 5 bytes, the calls cover 0 to 3 and 3 to 5.
  ShapeSpan(text, 0, spans.empty() ? marked.text.size() : spans.front().start, -1);
  for (std::size_t i = 0; i < spans.size(); ++i) {
    ShapeSpan(text, spans[i].start, i + 1 < spans.size() ? spans[i + 1].start : marked.text.size(),
              static_cast<int>(i));
  }
}

void TextLayout::ShapeSpan(std::string_view text, std::size_t start, std::size_t end, int span) {
  if (start == end) return;
  const bool isBold = span >= 0 && marked.spans[span].isBold;
  const std::size_t first = shaped.size();
  ShapeText(text.substr(start, end - start), isBold ? FontWeight::Bold : format.weight, shaped);
  // The shaper counts from the start of the piece it is given. In a piece that starts at 12, a
  // glyph at 3 belongs to offset 15 of the whole text.
  for (std::size_t i = first; i < shaped.size(); ++i) {
    shaped[i].start += static_cast<std::uint32_t>(start);
  }
  FindCharacters(first, span);
}

// Joins neighbouring glyphs with the same start into one character and adds up their advances. The
// first glyph of a span opens a new character in any case, so a character belongs to one span.
void TextLayout::FindCharacters(std::size_t firstGlyph, int span) {
  for (std::size_t i = firstGlyph; i < shaped.size(); ++i) {
    ShapedGlyph& glyph = shaped[i];
    if (i == firstGlyph || glyph.start != shaped[i - 1].start) {
      const char first = marked.text[glyph.start];
      if (format.hasTabularDigits && first >= '0' && first <= '9') {
        // Centers the digit in its cell: an advance of 0.5 becomes 0.6, and the glyph moves right
        // by 0.05. This must precede the sum below, which takes over the new advance.
        glyph.offset.x += (DigitCell - glyph.advance) / 2;
        glyph.advance = DigitCell;
      }
      characters.push_back({glyph.start, static_cast<std::uint32_t>(i), span});
      characters.back().isBlank = first == ' ' || !glyph.font;
      if (!directions.empty()) characters.back().direction = directions[glyph.start];
    }
    characters.back().advance += glyph.advance;
  }
}

float TextLayout::GetSize(const TextCharacter& character) const {
  // A span size of 0 means that the markup sets none, so the format's size applies.
  const float own = character.span < 0 ? 0 : marked.spans[character.span].size;
  return own > 0 ? own : format.size;
}

float TextLayout::GetWidth(const TextCharacter& character) const {
  return character.advance * GetSize(character);
}

bool TextLayout::IsLineEnd(const TextCharacter& character) const {
  return marked.text[character.start] == '\n';
}

std::uint32_t TextLayout::GetEnd(std::size_t character) const {
  return character + 1 < characters.size() ? characters[character + 1].start
                                           : static_cast<std::uint32_t>(marked.text.size());
}

// Runs when a line first turns out too long, so short texts skip this work. Walks through breaks
// and characters side by side, which needs both in ascending order of offset.
void TextLayout::FindBreaks() {
  if (std::exchange(knowsBreaks, true)) return;
  FindLineBreaks(marked.text, breaks);
  std::size_t next = 0;
  for (TextCharacter& character : characters) {
    while (next < breaks.size() && breaks[next].offset < character.start) ++next;
    const bool isThere = next < breaks.size() && breaks[next].offset == character.start;
    character.lineStart = isThere ? breaks[next].start : LineStart::Never;
    // Names of players who have not chosen one, such as "Player_10000001", are long.
    if (character.start > 0 && marked.text[character.start - 1] == '_')
      character.lineStart = std::max(character.lineStart, LineStart::InName);
  }
}

// Walks back from the character without room, first to a good break, then to one in a name, then
// to one in a phrase. If there is none, splits right at `tooFar`. As `tooFar` is greater than
// `first`, the line gets at least one character and BreakLines moves on.
std::size_t TextLayout::FindLineStart(std::size_t first, std::size_t tooFar) {
  FindBreaks();
  for (const LineStart wanted : {LineStart::Good, LineStart::InName, LineStart::InPhrase}) {
    std::size_t next = tooFar;
    while (next > first && characters[next].lineStart < wanted) --next;
    if (next > first) return next;
  }
  return tooFar;
}

bool TextLayout::BreakLines(float width) {
  lines.clear();
  std::size_t first = 0;
  float x = 0;
  bool keptWords = true;
  for (std::size_t i = 0; i < characters.size(); ++i) {
    const float advance = GetWidth(characters[i]);
    // Blanks may hang over the edge, and a line's first character stays even if it is too wide. At
    // width 10 with characters 3 wide, "ab cd" reaches 9 after the space, and "c" would make it
    // 12, so the line ends before "c". The loop repeats because the part carried over can itself
    // be too wide.
    while (x + advance > width && i > first && !characters[i].isBlank) {
      std::size_t next = FindLineStart(first, i);
      keptWords = keptWords && characters[next].lineStart >= LineStart::InName;
      AddLine(first, next);
      first = next;
      x = 0;
      for (; next < i; ++next) x += GetWidth(characters[next]);
    }
    x += advance;
    if (IsLineEnd(characters[i])) {
      // A line break belongs to the line that it ends. A text that ends with one therefore gets an
      // empty last line from the call after the loop, where the caret can stand.
      AddLine(first, i + 1);
      first = i + 1;
      x = 0;
    }
  }
  AddLine(first, characters.size());
  return keptWords;
}

void TextLayout::AddLine(std::size_t first, std::size_t end) {
  TextLine line{static_cast<std::uint32_t>(first), static_cast<std::uint32_t>(end)};
  float x = 0;
  for (std::size_t i = first; i < end; ++i) {
    line.size = std::max(line.size, GetSize(characters[i]));
    x += GetWidth(characters[i]);
    if (!characters[i].isBlank) line.width = x;  // spaces at the end do not count
  }
  // An empty line has no character to take a size from, but still needs a height.
  if (first == end) line.size = format.size;
  line.height = line.size * format.lineHeight;
  lines.push_back(line);
}

Vector2 TextLayout::GetLinesSize() const {
  Vector2 size(0);
  for (const TextLine& line : lines) {
    size = {std::max(size.x, line.width), size.y + line.height};
  }
  return size;
}

Vector2 TextLayout::Measure(float width) {
  if (characters.empty()) return Vector2(0);
  // Stores the new width and compares the old one in a single step, so repeated calls with the
  // same width cost nothing.
  if (std::exchange(measuredWidth, width) == width) return measuredSize;
  // BreakLines writes to `lines`. Swapping keeps the arranged lines intact for GetCaret and
  // FindOffset, and both vectors keep their memory.
  lines.swap(measuredLines);
  BreakLines(format.wraps ? width + Tolerance : Unlimited);
  measuredSize = GetLinesSize();
  lines.swap(measuredLines);
  return measuredSize;
}

void TextLayout::Arrange(const Rect& box) {
  const Vector2 size(box.width + Tolerance, box.height + Tolerance);
  scale = 1;
  const bool keptWords = BreakLines(format.wraps ? size.x : Unlimited);
  if (format.fits && !characters.empty()) {
    const Vector2 wanted = GetLinesSize();
    // Height counts from the second line on: a single line that is higher than the box keeps its
    // size.
    const bool isTooHigh = format.wraps && lines.size() > 1 && wanted.y > size.y;
    if (wanted.x > size.x || isTooHigh || !keptWords) Shrink(size);
    // Runs even after shrinking, because the text can still be too long at the smallest scale.
    // Changes nothing if everything fits.
    Cut(size);
  }
  Place(box);
}

// Finds the largest scale at which everything fits, preferably without split words.
void TextLayout::Shrink(Vector2 box) {
  // Without wrapping, the lines do not depend on the scale and need no new breaks. A text 400 wide
  // in a box of 300 gets 0.75. At 500 it would need 0.6: a number gets that, while words stop at
  // 0.7 and are cut.
  if (!format.wraps) {
    // Numbers shrink further, because a number without its last digits looks like another one.
    const float smallest = IsNumber(marked.text) ? SmallestNumberScale : SmallestScale;
    // Makes the text slightly narrower than the box. Otherwise, its last letters could be cut off
    // because of rounding errors.
    scale = std::max(smallest, (box.x - Tolerance) / GetLinesSize().x);
    return;
  }
  // The largest scale at which the height fits but words are split. It is used if no scale keeps
  // the words whole; 0 means that there is none.
  float withSplitWords = 0;
  // The half step in the limit absorbs the rounding errors of repeated subtraction, which could
  // otherwise skip 0.7.
  for (scale = 1; scale > SmallestScale - ScaleStep / 2; scale -= ScaleStep) {
    // Characters are measured unscaled, so the box is widened instead: 300 at a scale of 0.8 gives
    // room for 375.
    const bool keptWords = BreakLines(box.x / scale);
    if (lines.size() > 1 && GetLinesSize().y * scale > box.y) continue;
    if (keptWords) return;
    withSplitWords = std::max(withSplitWords, scale);
  }
  scale = withSplitWords > 0 ? withSplitWords : SmallestScale;
  // The lines are still those of the last attempt, so they are broken again for the chosen scale.
  BreakLines(box.x / scale);
}

void TextLayout::Cut(Vector2 box) {
  // The first line stays even if it is too high. In a box 100 high, lines of 40 at a scale of 0.9
  // add up to 36, 72 and 108, so two are kept.
  float height = lines.front().height;
  std::size_t kept = 1;
  while (kept < lines.size() && (height += lines[kept].height) * scale <= box.y) ++kept;
  const bool lacksLines = kept < lines.size();
  lines.resize(kept);
  for (TextLine& line : lines) {
    const bool isTooWide = !format.wraps && line.width * scale > box.x;
    if (isTooWide || (lacksLines && &line == &lines.back())) CutLine(line, box.x / scale);
  }
}

void TextLayout::CutLine(TextLine& line, float width) {
  if (line.first == line.end) return;  // nothing to cut
  line.isCut = true;
  // Reserves room for the ellipsis before counting characters. With a width of 10, an ellipsis of
  // 2 and characters of 3, two characters stay and the line becomes 8 wide. Blanks do not move the
  // end, so the ellipsis follows a visible character. If nothing fits, the line holds just the
  // ellipsis.
  const float room = width - Ellipsis(format.weight).advance * line.size;
  float x = 0;
  std::uint32_t end = line.first;
  line.width = 0;
  for (std::uint32_t i = line.first; i < line.end; ++i) {
    x += GetWidth(characters[i]);
    if (x > room) break;
    if (characters[i].isBlank) continue;
    end = i + 1;
    line.width = x;
  }
  line.end = end;
  line.width += Ellipsis(format.weight).advance * line.size;
}

void TextLayout::Place(const Rect& box) {
  glyphs.clear();
  // Characters outside the kept lines retain this -1, which tells GetCaret that they have no
  // place.
  for (TextCharacter& character : characters) character.line = -1;
  // Relies on the order of TextAlignment, three columns per row: Center is 4, which gives row 1
  // and column 1.
  const int row = static_cast<int>(format.alignment) / 3;  // 0 is the top row
  const float free = box.height - GetLinesSize().y * scale;
  float top = box.y + box.height - free * static_cast<float>(row) / 2;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    TextLine& line = lines[i];
    // From here on the line is in the units of the box. GetLinesSize must be read before this, as
    // it expects unscaled lines.
    line.width *= scale;
    line.height *= scale;
    line.size *= scale;
    // With a top of 100, a height of 48 and a size of 40, the baseline is 100 - 24 - 15 = 61 and
    // the bottom is 52, where the next line begins.
    line.baseline = top - line.height / 2 - Baseline * line.size;
    line.bottom = top -= line.height;
    PlaceLine(static_cast<int>(i), box);
  }
}

void TextLayout::PlaceLine(int index, const Rect& box) {
  TextLine& line = lines[index];
  const int column = static_cast<int>(format.alignment) % 3;
  float side = static_cast<float>(column) / 2;
  // The first character's span decides the alignment of the whole line.
  if (line.first < line.end && characters[line.first].span >= 0) {
    side = marked.spans[characters[line.first].span].alignment.value_or(side);
  }
  line.x = box.x + (box.width - line.width) * side;
  FindOrder(line, order);
  const ShapedGlyph& ellipsis = Ellipsis(format.weight);
  // If the last kept character is the leftmost one, the line reads to the left and its ellipsis
  // goes there. A single character is both first and last, so it says nothing about the direction.
  const bool isCutLeft =
      line.isCut && !order.empty() && order.front() + 1 == line.end && line.end - line.first > 1;
  float x = line.x + (isCutLeft ? ellipsis.advance * line.size : 0);
  for (const std::uint32_t i : order) {
    TextCharacter& character = characters[i];
    character.line = index;
    character.x = x;
    character.width = GetWidth(character) * scale;
    PlaceGlyphs(i, x, line.baseline);
    x += character.width;
  }
  if (line.isCut) {
    // The ellipsis belongs to the last kept character and so appears and fades with it. If none
    // was kept, it takes the first one that was cut.
    const std::uint32_t last = std::max(line.end, line.first + 1) - 1;
    const Vector2 place(isCutLeft ? line.x : x, line.baseline);
    glyphs.push_back({ellipsis.font, ellipsis.glyph, last, place, line.size});
  }
}

// Reverses the parts that run to the left, except for numbers in them. Spaces at the end of the
// line stay there.
void TextLayout::FindOrder(const TextLine& line, std::vector<std::uint32_t>& order) const {
  order.resize(line.end - line.first);
  std::iota(order.begin(), order.end(), line.first);
  if (directions.empty()) return;
  auto end = order.end();
  while (end != order.begin() && characters[*std::prev(end)].isBlank) --end;
  // Relies on the directions being ordered Rightwards, Leftwards, Number. Numbers are turned twice
  // and so read normally: with letters that run to the left, "AB12C" becomes "AB21C" and then
  // "C12BA".
  for (const Direction turned : {Direction::Number, Direction::Leftwards}) {
    const auto runsOn = [&](std::uint32_t i) { return characters[i].direction < turned; };
    for (auto first = order.begin(); first != end;) {
      first = std::find_if_not(first, end, runsOn);
      const auto next = std::find_if(first, end, runsOn);
      std::reverse(first, next);
      first = next;
    }
  }
}

void TextLayout::PlaceGlyphs(std::uint32_t index, float x, float y) {
  const TextCharacter& character = characters[index];
  const std::size_t end =
      index + 1 < characters.size() ? characters[index + 1].firstGlyph : shaped.size();
  const float size = GetSize(character) * scale;
  for (std::size_t i = character.firstGlyph; i < end; ++i) {
    const ShapedGlyph& glyph = shaped[i];
    // Blanks are not drawn, but still move the pen below.
    if (glyph.font && !character.isBlank) {
      glyphs.push_back({glyph.font, glyph.glyph, index, Vector2(x, y) + glyph.offset * size, size});
    }
    x += glyph.advance * size;
  }
}

CaretPlace TextLayout::GetCaret(std::uint32_t offset) const {
  // Characters are in ascending order of start, as the search requires. An offset inside a
  // character leads to the next one.
  const auto next =
      std::lower_bound(characters.begin(), characters.end(), offset,
                       [](const TextCharacter& c, std::uint32_t at) { return c.start < at; });
  if (next != characters.end() && next->line >= 0) {
    const TextLine& line = lines[next->line];
    return {GetSide(*next, false), line.bottom, line.height, next->line};
  }
  // At the end of the text, or at a character that was cut off, the caret goes behind the last
  // line's last character, or to the line's x if the line is empty.
  const int last = static_cast<int>(lines.size()) - 1;
  if (last < 0) return {};
  const TextLine& line = lines[last];
  const TextCharacter* before = line.end > line.first ? &characters[line.end - 1] : nullptr;
  return {before ? GetSide(*before, true) : line.x, line.bottom, line.height, last};
}

std::uint32_t TextLayout::FindOffset(Vector2 point) const {
  if (lines.empty()) return 0;
  std::size_t number = 0;
  while (number + 1 < lines.size() && point.y < lines[number].bottom) ++number;
  const TextLine& line = lines[number];
  std::vector<std::uint32_t> row;
  FindOrder(line, row);
  // A point behind the line's end should give the offset before the line break, not the one after
  // it on the next line.
  if (!row.empty() && IsLineEnd(characters[row.back()])) row.pop_back();
  const auto next = std::ranges::find_if(
      row, [&](std::uint32_t i) { return point.x <= characters[i].x + characters[i].width / 2; });
  const auto isTurned = [&](std::uint32_t i) {
    return characters[i].direction == Direction::Leftwards;
  };
  // In text that runs to the left, the left half of a character is its end, hence the added 1. To
  // the right of the whole row, the nearest offset is the end of the last character, or its start
  // if it runs to the left.
  const std::uint32_t index = next != row.end() ? *next + isTurned(*next)
                              : row.empty()     ? line.first
                                                : row.back() + !isTurned(row.back());
  // Returns the offset before the space at which the line was broken. After the space, the caret
  // would be on the next line.
  const bool isNextLine = index == line.end && number + 1 < lines.size();
  const std::uint32_t chosen = isNextLine && index > line.first ? index - 1 : index;
  return chosen < characters.size() ? characters[chosen].start
                                    : static_cast<std::uint32_t>(marked.text.size());
}

}  // namespace racer::engine
