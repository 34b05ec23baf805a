#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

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
  struct Rarity {
    std::string name;
    Color top, bottom, frame;
  };
  struct Shadow {
    float y = 0, blur = 0;  // how far it falls, and twice the deviation
    Color color;
  };
  // How a Shape looks; its fields mean the same there.
  struct Surface {
    std::string face, fill, edge, lipColor, shadow;
    Vector4 radius{0};
    float border = -1, lip = 0;
  };
  // The colours from top to bottom of a face, a rarity, a backdrop or a single colour, with its
  // edge.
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

  // By names as templates write them; null when there is none.
  const Face* FindFace(std::string_view name) const;
  const Type* FindType(std::string_view name) const;
  // "ink", "sand", also signals such as "warn" and see-through ones such as "hud".
  const Color* FindColor(std::string_view name) const;
  const Surface* FindSurface(std::string_view name) const;
  const Shadow* FindShadow(std::string_view name) const;
  // "sun", "epic", "day", "cream"; a part of those, "sun.edge"; or "#FFF6D2".
  std::optional<Tones> FindTones(std::string_view name) const;
};

}  // namespace racer::engine
