#pragma once

#include "engine/effects/world_graphic.h"
#include "engine/text/styled_text.h"

namespace racer::engine {

// A text that stands in the 3D world around its object's origin, such as a name above an athlete:
//   <WorldText text="Pip" style="note" face="scene"/>
// A hundred of its canvas units are one unit of the world. It is one line, as long as its words.
// One on a plate of fixed size has a width, and shrinks like the texts on canvases: width="3".
class WorldText : public WorldGraphic, public StyledText {
 public:
  WorldText();

  const Color& GetColor() const override { return color; }
  void SetColor(const Color& value) override { color = value; }

  // How wide other words in this style are, in units of the object.
  float GetWidthOf(std::string_view words) const;

  void OnCreated() override;

 protected:
  void Draw(const Camera&, GraphicMesh& mesh) override { AddTo(mesh); }
  Matrix4 GetMeshMatrix() const override;

 private:
  Rect GetBox() const override;
  void OnChanged(bool) override {}

  Color color;
  float width = 0;  // in units of the object; 0: unlimited

  BOOST_DESCRIBE_CLASS(WorldText, (WorldGraphic, StyledText), (), (), (color, width))
};

}  // namespace racer::engine
