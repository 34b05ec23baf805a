#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/math.h"

struct hb_font_t;
struct FT_FaceRec_;

namespace racer::engine {

// The image of a glyph, ready for the atlas.
struct GlyphImage {
  int width = 0, height = 0;      // in pixels; 0 for blanks
  Rect area;                      // the area that the glyph covers, relative to the pen, at size 1
  bool isColored = false;         // if true, RGBA; otherwise a distance field
  std::vector<std::byte> pixels;  // rows from the bottom up
};

// An open font file.
class Font {
 public:
  Font(const std::string& file, int index);
  ~Font();
  Font(const Font&) = delete;
  Font& operator=(const Font&) = delete;

  int GetNumber() const { return number; }  // unique to each font
  bool Has(char32_t character) const;
  GlyphImage Draw(std::uint32_t glyph) const;
  hb_font_t* GetShaper() const { return shaper; }
  // Multiply lengths from the shaper by this to get lengths at size 1.
  float GetUnit() const { return unit; }

 private:
  GlyphImage DrawOutline() const;
  GlyphImage DrawColors() const;

  int number;
  FT_FaceRec_* face = nullptr;
  hb_font_t* shaper = nullptr;
  float unit = 0;
  int pixelsPerSize = 0;
};

enum class FontWeight { Medium, Bold };
BOOST_DESCRIBE_ENUM(FontWeight, Medium, Bold)

// Returns the main font or, if it lacks the character, the first fallback font that has it. Chinese
// characters are drawn in the form that is usual in the current language.
const Font& FindFont(char32_t character, FontWeight weight);
const Font& GetEmojiFont();

}  // namespace racer::engine
