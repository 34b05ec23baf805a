#pragma once

#include "engine/effects/sprite_renderer.h"

namespace racer::ui {

// A progress bar in the 3D world: a sliced or tiled sprite that grows from the left.
class SpriteSlider : public engine::Component {
 public:
  engine::Ref<engine::SpriteRenderer> sliderImg;
  float fullWidth = 1;
  float widthRatio = 1;  // fraction of the width that shows the progress; the rest is always filled

  void SetSlider(float progress);

 private:
  BOOST_DESCRIBE_CLASS(SpriteSlider, (engine::Component), (sliderImg, fullWidth, widthRatio), (),
                       ())
};

}  // namespace racer::ui
