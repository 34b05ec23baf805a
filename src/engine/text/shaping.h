#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/text/font.h"

namespace racer::engine {

// A glyph of a line that has no width yet: lengths are for size 1.
struct ShapedGlyph {
  const Font* font;  // null for line ends and other controls
  std::uint32_t glyph;
  std::uint32_t start;  // offset of the character that it draws; several glyphs may share one
  float advance;
  Vector2 offset;
};

// Appends the glyphs of a text in one weight, character by character as it is read, with kerning,
// fallback fonts and joined emoji. What a reader counts as one character has one start.
void ShapeText(std::string_view text, FontWeight weight, std::vector<ShapedGlyph>& glyphs);

}  // namespace racer::engine
