#pragma once

#include "engine/text/styled_text.h"
#include "engine/ui/graphic.h"

namespace racer::engine {

// A text on a canvas: <Text text="Claim" style="label" face="grass"/>. It wants the size of its
// words, and what is too long for the rectangle shrinks or is cut.
class Text : public Graphic, public StyledText {
 public:
  Text();

  const Color& GetColor() const override { return Graphic::GetColor(); }
  void SetColor(const Color& value) override { Graphic::SetColor(value); }

  // The id of the link under a point of the screen; null when there is none.
  const std::string* FindLinkOnScreen(Vector2 screenPoint) const;

  // Sets the same words anew, when fonts or rules have changed.
  void Refresh() { RedrawAndLayout(); }

  WantedSize GetWantedSize(Axis axis) const override;
  void OnCreated() override;

 protected:
  void Draw(GraphicMesh& mesh) override { AddTo(mesh); }

 private:
  Rect GetBox() const override { return GetRect().GetLocalRect(); }
  void OnChanged(bool isSizeNew) override { isSizeNew ? RedrawAndLayout() : Redraw(); }

  BOOST_DESCRIBE_CLASS(Text, (Graphic, StyledText), (), (), ())
};

}  // namespace racer::engine
