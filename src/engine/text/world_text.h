#pragma once

#include "engine/effects/world_graphic.h"
#include "engine/text/styled_text.h"

namespace racer::engine {

// A line of text in the 3D world, centered on its object's origin, such as a name above an athlete:
//   <WorldText text="Pip" style="note" face="scene"/>
// 100 canvas units are one world unit. If the text must fit a plate, set a width, such as
// width="3": the text then shrinks like texts on canvases.
class WorldText : public WorldGraphic, public StyledText {
 public:
  WorldText();

  const Color& GetColor() const override { return color; }
  void SetColor(const Color& value) override { color = value; }

  // Returns how wide another text would be here, in units of the object.
  float GetWidthOf(std::string_view words) const;

  void OnCreated() override;

 protected:
  void Draw(const Camera&, GraphicMesh& mesh) override { AddTo(mesh); }
  Matrix4 GetMeshMatrix() const override;

 private:
  Rect GetBox() const override;
  void OnChanged(bool) override {}

  Color color;
  float width = 0;  // in units of the object; 0 for unlimited

  BOOST_DESCRIBE_CLASS(WorldText, (WorldGraphic, StyledText), (), (), (color, width))
};

}  // namespace racer::engine
