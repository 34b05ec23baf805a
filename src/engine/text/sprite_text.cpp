/*
 * Shows a text on a label, then fits sprites and object scales to its width.
 */
#include "engine/text/sprite_text.h"

namespace racer::engine {

RACER_COMPONENT(SpriteText);

void SpriteText::SetText(std::string_view text, const Color& textColor) {
  label->SetColor(textColor);
  SetText(text);
}

void SpriteText::SetText(std::string_view text) {
  label->SetText(text);
  const float width = label->GetWidthOf(text);
  const float scale = std::abs(label->GetTransform().GetLocalScale().x);
  for (const RendererFitter& fitter : rendererFitters) {
    const float own = fitter.Renderer->GetTransform().GetLocalScale().x;
    // Converts the label's width to the sprite's own units before adding the padding: width 2,
    // scale 0.5, own 0.25 and padding 0.3 give 4.3.
    fitter.Renderer->size.x = width * scale / own + fitter.WidthPadding;
  }
  for (const ScaleFitter& fitter : scaleFitters) {
    const Vector3 old = fitter.Transform->GetLocalScale();
    fitter.Transform->SetLocalScale({width * fitter.ScaleXRate, old.y, old.z});
  }
}

}  // namespace racer::engine
