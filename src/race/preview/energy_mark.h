#pragma once

#include "engine/effects/sprite_renderer.h"
#include "race/preview/map_preview_util.h"

namespace racer::race {

// Marks where on the track model an athlete will use its skill.
class EnergyMark : public engine::Component {
 public:
  engine::Ref<engine::SpriteRenderer> spriteRenderer;
  engine::Ref<engine::Transform> scaleTransform;
  engine::Vector3 targetScale{1};
  float animTime = 0.5f, animDelay = 0.25f;  // seconds; animDelay is between two marks

  // Places the mark in world space, with the rotation of `lookAt`.
  void Setup(engine::Vector3 position, const engine::Transform& lookAt, const EnergyMarkVm& vm,
             float delay);

  EnergyMarkVm MarkVm;

 private:
  BOOST_DESCRIBE_CLASS(EnergyMark, (Component),
                       (spriteRenderer, scaleTransform, targetScale, animTime, animDelay), (), ())
};

}  // namespace racer::race
