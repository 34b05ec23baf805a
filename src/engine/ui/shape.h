#pragma once

#include <optional>
#include <string>

#include "engine/text/style_guide.h"
#include "engine/ui/graphic.h"

namespace racer::engine {

// A surface of the style guide: an edge with a shadow, a lip at the bottom, and a face with a
// gradient from top to bottom. Also used for plain boxes, circles, rings and backdrops.
//
//   <Shape style="buttonM grass"/>            a surface in the colors of a face or rarity
//   <Shape style="sun" radius="36" lip="10"/> the colors of a face on a custom box
//   <Shape fill="day"/>                       colors only; "cream creamLow" is top and bottom
//   <Shape edge="#FFFFFF29" border="6" radius="999"/>   a ring
//
// Everything is multiplied by the color of the graphic.
class Shape : public Graphic {
 public:
  const std::string& GetStyle() const { return style; }
  void SetStyle(std::string value) { Change(style, std::move(value)); }
  // One or two names from the style guide, or "#FFF6D2". If empty, the fill of the style is used.
  const std::string& GetFill() const { return fill; }
  void SetFill(std::string value) { Change(fill, std::move(value)); }
  void SetEdge(std::string value) { Change(edge, std::move(value)); }
  // Upper left, upper right, lower right and lower left corner.
  void SetRadius(Vector4 value) { Change(radius, value); }
  void SetRadius(float value) { SetRadius(Vector4(value)); }
  void SetBorder(float value) { Change(border, value); }

  // Returns an error message if an attribute has an unknown name, otherwise an empty string.
  std::string FindTemplateError() const;

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  struct Look {
    std::optional<StyleGuide::Tones> fill;
    std::optional<Color> edge;
    Color lipColor;
    std::optional<StyleGuide::Shadow> shadow;
    Vector4 radius{0};
    float border = 0, lip = 0;
  };
  Look Resolve(std::string* problem = nullptr) const;
  const Look& GetLook() const;
  template <class T>
  void Change(T& setting, T value) {
    if (setting == value) return;
    setting = std::move(value);
    look.reset();
    Redraw();
  }

  std::string style, fill, edge, lipColor;
  std::string shadow;  // "low", "mid", "high", "none", or distance down, blur and color
  // Below 0: the value of the style. From 0 to 1: a fraction of the height.
  Vector4 radius{-1};
  float border = -1, lip = -1;
  mutable std::optional<Look> look;

  BOOST_DESCRIBE_CLASS(Shape, (Graphic), (), (),
                       (style, fill, edge, lipColor, shadow, radius, border, lip))
};

// The lines of a running track, drawn as nested outlines.
class LaneLines : public Graphic {
 public:
  int count = 5;
  float step = 84, width = 6;

  LaneLines();

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  BOOST_DESCRIBE_CLASS(LaneLines, (Graphic), (count, step, width), (), ())
};

}  // namespace racer::engine
