#pragma once

#include <unordered_map>

#include "engine/loop/system.h"
#include "engine/render/texture.h"
#include "engine/text/font.h"

namespace racer::engine {

// The position of a glyph's image in the atlas.
struct GlyphPicture {
  Texture* texture = nullptr;  // null for blanks
  Rect area;                   // the area that the glyph covers, relative to the pen, at size 1
  Vector4 coordinates{0};      // lower left and upper right in the texture
  Rect pixels;                 // position in the texture, in pixels
  bool isColored = false;      // if false, the alpha is a distance field
};

// The images of all glyphs that texts and icons have used so far. Each is drawn on first use and
// keeps its position as long as the engine runs.
class GlyphAtlas : public SystemOf<GlyphAtlas> {
 public:
  GlyphAtlas();
  ~GlyphAtlas() override;
  void OnPhase(Phase) override {}

  const GlyphPicture& Find(const Font& font, std::uint32_t glyph);
  // Adds an image that is not a glyph.
  GlyphPicture Add(const GlyphImage& image);

 private:
  class Pages;

  std::unordered_map<std::uint64_t, GlyphPicture> pictures;
  std::unique_ptr<Pages> distances, colors;
};

}  // namespace racer::engine
