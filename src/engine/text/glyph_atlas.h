#pragma once

#include <unordered_map>

#include "engine/loop/system.h"
#include "engine/render/texture.h"
#include "engine/text/font.h"

namespace racer::engine {

// Where the picture of a glyph lies.
struct GlyphPicture {
  Texture* texture = nullptr;  // null for blanks
  Rect area;                   // what it covers, seen from the pen, at size 1
  Vector4 coordinates{0};      // lower left and upper right in the texture
  Rect pixels;                 // the same in pixels
  bool isColored = false;      // else the alpha holds distances, see distance_field.h
};

// The pictures of all glyphs that texts and icons have shown so far, each drawn when it is first
// asked for. A picture keeps its place as long as the engine runs.
class GlyphAtlas : public SystemOf<GlyphAtlas> {
 public:
  GlyphAtlas();
  ~GlyphAtlas() override;
  void OnPhase(Phase) override {}

  const GlyphPicture& Find(const Font& font, std::uint32_t glyph);
  // A picture that is no glyph.
  GlyphPicture Add(const GlyphImage& image);

 private:
  class Pages;

  std::unordered_map<std::uint64_t, GlyphPicture> pictures;
  std::unique_ptr<Pages> distances, colors;
};

}  // namespace racer::engine
