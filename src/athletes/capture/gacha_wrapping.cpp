/*
 * Plays the opening of a reward's wrapping. ShowOpenAnim starts the animation, whose events then
 * call back here to show effects, play the sound and finally report completion.
 */
#include "athletes/capture/gacha_wrapping.h"

#include "core/audio/audio_controller.h"
#include "engine/animation/animator.h"
#include "ui/toolkit/anim_event_helper.h"

namespace racer::athletes {

using engine::Bind;

RACER_COMPONENT(GachaWrapping);

void GachaWrapping::OnCreated() {
  animEventHelper->RegisterEvent("Prepare", Bind<&GachaWrapping::OnPrepare>(this));
  animEventHelper->RegisterEvent("Open", Bind<&GachaWrapping::OnOpen>(this));
  animEventHelper->RegisterEvent("OpenComplete", Bind<&GachaWrapping::OnOpenComplete>(this));
}

void GachaWrapping::Setup(engine::Vector3 position, engine::SceneObject& parent) {
  GetObject().SetParent(&parent);
  GetTransform().SetPosition(position);
  animator->SetEnabled(true);
}

void GachaWrapping::ShowOpenAnim(std::function<void()> onComplete) {
  // Stored before the trigger, because OnOpenComplete calls it without a check. The callback must
  // therefore not be empty.
  onOpenComplete = std::move(onComplete);
  animator->SetTrigger("Open");
}

void GachaWrapping::OnPrepare() {
  // Unlike openEffect, this effect is optional.
  if (prepareEffect) prepareEffect->SetActive(true);
}

void GachaWrapping::OnOpen() {
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxGachaOpen);
  openEffect->SetActive(true);
}

}  // namespace racer::athletes
