#pragma once

#include "engine/effects/sprite_renderer.h"
#include "engine/text/world_text.h"

namespace racer::engine {

// Makes a sprite as wide as the text on it, plus a padding.
struct RendererFitter {
  Ref<SpriteRenderer> Renderer;
  float WidthPadding = 0;
  BOOST_DESCRIBE_CLASS(RendererFitter, (), (Renderer, WidthPadding), (), ())
};

// Makes the scale of an object follow the width of the text.
struct ScaleFitter {
  Ref<engine::Transform> Transform;
  float ScaleXRate = 1;
  BOOST_DESCRIBE_CLASS(ScaleFitter, (), (Transform, ScaleXRate), (), ())
};

// A text in the 3D world whose background fits it, such as an athlete's name plate.
class SpriteText : public Component {
 public:
  void SetText(std::string_view text);
  void SetText(std::string_view text, const Color& textColor);

  std::vector<RendererFitter> rendererFitters;
  std::vector<ScaleFitter> scaleFitters;

 private:
  Ref<WorldText> label;

  BOOST_DESCRIBE_CLASS(SpriteText, (Component), (rendererFitters, scaleFitters), (), (label))
};

}  // namespace racer::engine
