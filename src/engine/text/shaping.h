#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/text/font.h"

namespace racer::engine {

// A glyph before it is placed on a line. Lengths are for size 1.
struct ShapedGlyph {
  const Font* font;  // null for line ends and other control characters
  std::uint32_t glyph;
  std::uint32_t start;  // offset of its character in the text, which several glyphs may share
  float advance;
  Vector2 offset;
};

// Appends the glyphs of a text in reading order, with kerning, fallback fonts and joined emoji. All
// glyphs of one visible character have the same `start`.
void ShapeText(std::string_view text, FontWeight weight, std::vector<ShapedGlyph>& glyphs);

}  // namespace racer::engine
