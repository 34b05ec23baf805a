#pragma once

#include "engine/text/styled_text.h"
#include "engine/ui/graphic.h"

namespace racer::engine {

// A text on a canvas: <Text text="Claim" style="label" face="grass"/>. Its preferred size is the
// size of the text. A text that is too long for the rectangle shrinks or is cut off.
class Text : public Graphic, public StyledText {
 public:
  Text();

  const Color& GetColor() const override { return Graphic::GetColor(); }
  void SetColor(const Color& value) override { Graphic::SetColor(value); }

  // Returns the id of the link at a point on the screen, or null.
  const std::string* FindLinkOnScreen(Vector2 screenPoint) const;

  // Lays out the same text again, after fonts or language rules have changed.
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
