#pragma once

#include "engine/effects/sprite_renderer.h"
#include "engine/text/world_text.h"

namespace racer::engine {

// A sprite that is as wide as the text on it, and that much more.
struct RendererFitter {
  Ref<SpriteRenderer> Renderer;
  float WidthPadding = 0;
  BOOST_DESCRIBE_CLASS(RendererFitter, (), (Renderer, WidthPadding), (), ())
};

// An object whose scale follows the width of the text.
struct ScaleFitter {
  Ref<engine::Transform> Transform;
  float ScaleXRate = 1;
  BOOST_DESCRIBE_CLASS(ScaleFitter, (), (Transform, ScaleXRate), (), ())
};

// A text in the world whose background fits its words, such as the name plate of an athlete.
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
