#pragma once

#include <limits>
#include <span>

#include "engine/text/text_layout.h"
#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

// The colors, outline and shadow of a text. Widths are in canvas units.
struct TextLook {
  Color top, bottom;    // each line is a gradient between them
  float thickness = 0;  // makes the strokes wider on all sides
  float outline = 0;
  Color outlineColor;
  float shadow = 0;  // draws the outlined text once more as a shadow, this much lower
  Color shadowColor;
  float alpha = 1;  // of the whole text, with its outline and shadow
  int visibleCharacters = std::numeric_limits<int>::max();
  std::span<const float> characterAlphas;  // characters beyond its end are opaque
};

// Adds the quads of an arranged text: shadows first, then outlines, then the glyphs themselves.
void AddText(GraphicMesh& mesh, const TextLayout& layout, const TextLook& look);

}  // namespace racer::engine
