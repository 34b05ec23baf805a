#include "ui/widgets/sprite_slider.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(SpriteSlider);

void SpriteSlider::SetSlider(float progress) {
  const float width = fullWidth * (widthRatio * progress + 1 - widthRatio);
  sliderImg->size = {width, sliderImg->GetSize().y};
  Transform& place = sliderImg->GetTransform();
  Vector3 position = place.GetLocalPosition();
  // Moves the sprite so that its left end stays in place, because its pivot is centered.
  position.x = -(fullWidth - width) * place.GetLocalScale().x * 0.5f;
  place.SetLocalPosition(position);
}

}  // namespace racer::ui
