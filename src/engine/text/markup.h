#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

// The format of a part of a text, up to the start of the next span.
struct TextSpan {
  std::size_t start = 0;
  float size = 0;  // in canvas units; 0 for the size of the text
  std::optional<Color> color;
  std::optional<float> alignment;  // of the line that starts here: 0 left, 0.5 middle, 1 right
  bool isBold = false, isItalic = false;
  int link = -1;  // index into MarkedText::links

  friend bool operator==(const TextSpan&, const TextSpan&) = default;
};

struct MarkedText {
  std::string text;
  std::vector<TextSpan> spans;
  std::vector<std::string> links;
};

// Reads the tags in a text: <color=#RRGGBB>, <size=32> or <size=80%>, <align=right>, <allcaps>,
// <b>, <i> and <link=id>, each until its closing tag or the end, and <sprite=name> for an icon.
// Anything else in angle brackets is text. Percentages refer to `size`.
MarkedText ReadMarkup(std::string_view source, float size);

// Escapes a value, so that it is shown literally in a text with markup.
std::string EscapeMarkup(std::string_view value);

}  // namespace racer::engine
