#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

// How a stretch of a text differs from the rest; it lasts until the next one starts.
struct TextSpan {
  std::size_t start = 0;
  float size = 0;  // canvas units; 0: the text's own
  std::optional<Color> color;
  std::optional<float> alignment;  // of the line that begins here: 0 left, 0.5 middle, 1 right
  bool isBold = false, isItalic = false;
  int link = -1;  // index into MarkedText::links

  friend bool operator==(const TextSpan&, const TextSpan&) = default;
};

struct MarkedText {
  std::string text;
  std::vector<TextSpan> spans;
  std::vector<std::string> links;
};

// Takes the tags out of an authored text: <color=#RRGGBB>, <size=32> or <size=80%>, <align=right>,
// <allcaps>, <b>, <i> and <link=id>, each until its closing tag or the text's end, and
// <sprite=name> for an icon. Anything else in angle brackets is text. `size` is the one that
// percentages refer to.
MarkedText ReadMarkup(std::string_view source, float size);

// Makes a value from outside show literally when it is put into a text with markup.
std::string EscapeMarkup(std::string_view value);

}  // namespace racer::engine
