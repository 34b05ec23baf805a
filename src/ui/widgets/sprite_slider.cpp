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
  // The pivot is centered. This keeps the left end in place.
  position.x = -(fullWidth - width) * place.GetLocalScale().x * 0.5f;
  place.SetLocalPosition(position);
}

}  // namespace racer::ui
