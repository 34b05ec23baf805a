#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

// The values of the style guide in assets/look/tokens.json, explained in assets/look/README.md.
struct StyleGuide {
  struct Face {
    Color top, bottom, edge, label;
    std::optional<Color> outline;  // the outline of texts on this face, if they have one
  };
  struct Type {
    float size = 0;
    int weight = 0;  // 700 is bold
    float outline = 0;
  };
  struct Rarity {
    std::string name;
    Color top, bottom, frame;
  };
  struct Shadow {
    float y = 0, blur = 0;  // `y` is how far down it falls, `blur` twice the standard deviation
    Color color;
  };
  // The look of a Shape, which has the same fields.
  struct Surface {
    std::string face, fill, edge, lipColor, shadow;
    Vector4 radius{0};
    float border = -1, lip = 0;
  };
  // The top and bottom color of a face, rarity, backdrop or single color, and its edge color.
  struct Tones {
    Color top, bottom;
    std::optional<Color> edge;
  };
  std::map<std::string, Face, std::less<>> face;
  std::map<std::string, Color, std::less<>> color, signal, glass;
  std::map<std::string, std::vector<Color>, std::less<>> backdrop;
  std::map<std::string, Rarity, std::less<>> rarity;
  std::map<std::string, Shadow, std::less<>> elevation;
  std::map<std::string, Surface, std::less<>> surface;
  std::map<std::string, Type, std::less<>> type;

  static const StyleGuide& Get();

  // Find a value by its name in templates, or return null.
  const Face* FindFace(std::string_view name) const;
  const Type* FindType(std::string_view name) const;
  // Accepts names such as "ink" and "sand", signals such as "warn", and transparent colors such as
  // "hud".
  const Color* FindColor(std::string_view name) const;
  const Surface* FindSurface(std::string_view name) const;
  const Shadow* FindShadow(std::string_view name) const;
  // Accepts names such as "sun", "epic", "day" and "cream", parts such as "sun.edge", and colors
  // such as "#FFF6D2".
  std::optional<Tones> FindTones(std::string_view name) const;
};

}  // namespace racer::engine
