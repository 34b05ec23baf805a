/*
 * Puts a mark at its place on the track and lets it pop up after a delay that grows with its
 * index.
 */
#include "race/preview/energy_mark.h"

#include "engine/tween/tween.h"

namespace racer::race {

using engine::Tween;

RACER_COMPONENT(EnergyMark);

void EnergyMark::Setup(engine::Vector3 position, const engine::Transform& lookAt,
                       const EnergyMarkVm& vm, float delay) {
  MarkVm = vm;
  spriteRenderer->sprite = vm.MarkSprite;
  GetTransform().SetPosition(position);
  GetTransform().SetLocalRotation(lookAt.GetLocalRotation());
  Tween::KillAll(*scaleTransform);
  scaleTransform->SetLocalScale(0);
  Tween::Scale(*scaleTransform, targetScale, animTime)
      .SetDelay(animDelay * static_cast<float>(vm.MarkIndex) + delay)
      .SetEase(engine::Ease::OutBack);
}

}  // namespace racer::race
