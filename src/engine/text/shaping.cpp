/*
 * Splits a text into runs that share one font and lets HarfBuzz turn each run into glyphs.
 * ShapeText walks the text once and ends the open run before a control character or a change of
 * font; ShapeRun then appends the glyphs of that run to the caller's vector. Runs end in text
 * order and right-to-left runs are reversed, which keeps the vector in reading order.
 */
#include "engine/text/shaping.h"

#include <hb.h>

#include "engine/text/utf8.h"

namespace racer::engine {
namespace {

constexpr char32_t Joiner = 0x200D, EmojiForm = 0xFE0F, KeyCap = 0x20E3;

bool IsControl(char32_t c) { return c < 0x20 || c == 0x7F; }

// Whether the character belongs to the previous one and must be drawn with the same font.
bool IsAttached(char32_t c) {
  return c == Joiner || (c >= 0xFE00 && c <= EmojiForm) || c == KeyCap ||
         (c >= 0x0300 && c < 0x0370) || (c >= 0x1F3FB && c <= 0x1F3FF) ||
         (c >= 0xE0020 && c < 0xE0080);
}

// Puts the glyphs of a text that runs to the left into reading order, because HarfBuzz returns them
// from left to right.
void ReverseCharacters(std::span<ShapedGlyph> glyphs) {
  // Reversing everything also flips the glyphs inside one character, so the loop flips each group
  // with the same start back. Starts 4a 4b 2 0 become 0 2 4b 4a, then 0 2 4a 4b.
  std::ranges::reverse(glyphs);
  for (auto first = glyphs.begin(); first != glyphs.end();) {
    const auto next = std::find_if(
        first, glyphs.end(), [&](const ShapedGlyph& glyph) { return glyph.start != first->start; });
    std::reverse(first, next);
    first = next;
  }
}

void ShapeRun(std::string_view text, std::size_t start, std::size_t end, const Font& font,
              std::vector<ShapedGlyph>& glyphs) {
  static hb_buffer_t* const buffer = hb_buffer_create();
  // Turns off ligatures, so that letters can appear one by one.
  static const hb_feature_t separate{HB_TAG('l', 'i', 'g', 'a'), 0, 0, static_cast<unsigned>(-1)};
  // The buffer is shared by all calls. Resetting it also clears direction and script, which the
  // guess below fills in only where they are unset.
  hb_buffer_reset(buffer);
  // Passes the whole text with a range, so that HarfBuzz sees the neighbours of the run and its
  // clusters are offsets into the whole text.
  hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()),
                     static_cast<unsigned>(start), static_cast<int>(end - start));
  hb_buffer_guess_segment_properties(buffer);
  hb_shape(font.GetShaper(), buffer, &separate, 1);
  unsigned count = 0;
  const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, &count);
  const float unit = font.GetUnit();
  const std::size_t first = glyphs.size();
  for (unsigned i = 0; i < count; ++i) {
    glyphs.push_back({&font, info[i].codepoint, info[i].cluster, place[i].x_advance * unit,
                      Vector2(place[i].x_offset, place[i].y_offset) * unit});
  }
  if (count && hb_buffer_get_direction(buffer) == HB_DIRECTION_RTL) {
    ReverseCharacters(std::span(glyphs).subspan(first));
  }
}

}  // namespace

void ShapeText(std::string_view text, FontWeight weight, std::vector<ShapedGlyph>& glyphs) {
  const Font* font = nullptr;
  std::size_t runStart = 0;
  char32_t last = 0;
  const auto endRun = [&](std::size_t end) {
    if (font) ShapeRun(text, runStart, end, *font, glyphs);
    runStart = end;
  };
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    const char32_t character = NextCharacter(text, at);
    if (IsControl(character)) {
      endRun(start);
      glyphs.push_back({nullptr, character, static_cast<std::uint32_t>(start), 0, {}});
      runStart = at;
      // Makes the next character choose a font again, even if it is an attached one.
      font = nullptr;
    } else if (!font || !(IsAttached(character) || (last == Joiner && font->Has(character)))) {
      // A heart followed by U+FE0F gets the emoji font even if a text font has a heart too.
      // `ahead` is a copy, so looking does not consume the selector.
      std::size_t ahead = at;
      const bool isEmoji = at < text.size() && NextCharacter(text, ahead) == EmojiForm;
      const Font* next =
          isEmoji && GetEmojiFont().Has(character) ? &GetEmojiFont() : &FindFont(character, weight);
      if (next != font) {
        endRun(start);
        font = next;
      }
    }
    last = character;
  }
  endRun(text.size());
}

}  // namespace racer::engine
