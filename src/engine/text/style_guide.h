#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/math/math.h"

namespace racer::engine {

// The values of the style guide, as assets/look/tokens.json holds them and assets/look/README.md
// explains them.
struct StyleGuide {
  struct Face {
    Color top, bottom, edge, label;
    std::optional<Color> outline;  // of the label
  };
  struct Type {
    float size = 0;
    int weight = 0;  // 700 is bold
    float outline = 0;
  };
  std::map<std::string, Face, std::less<>> face;
  std::map<std::string, Color, std::less<>> color, signal;
  std::map<std::string, Type, std::less<>> type;

  static const StyleGuide& Get();

  // By names as templates write them; null when there is none.
  const Face* FindFace(std::string_view name) const;
  const Type* FindType(std::string_view name) const;
  // "ink", "sand", also signals such as "warn".
  const Color* FindColor(std::string_view name) const;
};

}  // namespace racer::engine
