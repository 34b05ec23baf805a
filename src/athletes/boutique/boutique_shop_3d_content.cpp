/*
 * Stages a draw in the 3D scene by combining the machine's steps with camera, lights and sound.
 * CurtainClose starts the show and notes the time, and AwaitMachineStopped uses that time to keep
 * the machine working for a minimum period. After that either CurtainOpen reveals a prize or
 * CurtainReset returns to the shop. Awaited steps run in sequence, while tweens that aren't
 * awaited play alongside them.
 */
#include "athletes/boutique/boutique_shop_3d_content.h"

#include "athletes/boutique/boutique_machine.h"
#include "core/audio/audio_controller.h"
#include "engine/loop/time.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/task/waits.h"
#include "roster/model/drag_rotate_3d.h"

namespace racer::athletes {

using core::RewardData;
using engine::Ease;
using engine::Task;
using engine::Tween;

RACER_COMPONENT(BoutiqueShop3DContent);

Task<> BoutiqueShop3DContent::CurtainClose() {
  workAnimStartTime = engine::Time::Now();
  MoveCurtainGlow(0.4f);
  co_await machine->ChangeCurtain(true);
}

Task<> BoutiqueShop3DContent::AwaitMachineStopped() const {
  // Measures animation time, not real time. If a frame took long, the prize would otherwise appear
  // while the curtain is still closing.
  const double worked = engine::Time::Now() - workAnimStartTime;
  // If the minimum were 3 seconds and 1 had passed, this would wait 2 more. For a late answer the
  // difference is negative, so the wait is zero.
  co_await engine::Seconds(std::max(workAnimMinTime - worked, 0.0));
}

Task<> BoutiqueShop3DContent::CurtainReset() {
  MoveCurtainGlow(0);
  // After a reveal the curtain is already open, and there is nothing to wait for.
  if (machine->IsClosed()) co_await machine->ChangeCurtain(false);
}

Task<> BoutiqueShop3DContent::CurtainOpen(RewardData drawn, RewardData given) {
  co_await AwaitMachineStopped();
  // The curtain is open after an earlier prize or a return to the shop. It has to close before
  // Reset, or the player would see the prizes being swapped.
  if (!machine->IsClosed()) co_await machine->ChangeCurtain(true);
  machine->Reset();
  MoveCurtainGlow(0);
  co_await machine->ShowItem(drawn);
  core::AudioController::PlayShotWithLoad("SFX_Boutique_tadaa");
  co_await CameraNear(true);
  co_await machine->ChangeCurtain(false);
  co_await engine::Seconds(0.35f);
  co_await ShowRewardAnim(drawn, given);
}

Task<> BoutiqueShop3DContent::ShowRewardAnim(RewardData drawn, RewardData given) {
  float delay = 1;
  // The previous reveal faded this light to 0, so its strength is restored before it is switched
  // on.
  spotLight->intensity = spotLightIntensity;
  // A repeated item is shown first, then replaced by what the player received. The longer delay
  // leaves time to see both.
  if (drawn.ItemId != given.ItemId) {
    delay = 2;
    co_await engine::Seconds(0.5f);
    machine->ShowTransformEffect();
    machine->Reset();
    co_await machine->ShowItem(given);
  }
  machine->ShowItemAnim();
  spotLight->GetObject().SetActive(true);
  co_await engine::Seconds(delay);
  // Not awaited, so the reward's description can appear while the camera is still moving back.
  CameraNear(false);
}

Tween BoutiqueShop3DContent::CameraNear(bool near) {
  const float lightTime = near ? moveTime : moveTime / 2;
  Tween::Intensity(*sceneLight, near ? 0.3f : sceneLightIntensity, lightTime).SetEase(Ease::InSine);
  for (const auto& part : bgMeshRenderer) {
    Tween::Tint(part->GetOwnMaterial(), near ? bgMaterialDarkColor : bgMaterialLightColor,
                lightTime)
        .SetEase(Ease::InSine);
  }
  if (!near) {
    // Switched off after the fade, so the light doesn't vanish abruptly.
    Tween::Intensity(*spotLight, 0, 0.3f).OnComplete([spot = spotLight] {
      spot->GetObject().SetActive(false);
    });
  }
  // Keeps everything between the curtains visible on narrow screens.
  constexpr float UsualAspect = 9.0f / 16;
  // An aspect of 0.45 gives 0.5625 / 0.45, so the view grows by 1.25. On wider screens the factor
  // stays at 1.
  const float nearSize = cameraFov.y * std::max(UsualAspect / sceneCamera->GetAspect(), 1.0f);
  return Tween::OrthographicSize(*sceneCamera, near ? nearSize : cameraFov.x, moveTime);
}

// The curtain glows during a draw.
void BoutiqueShop3DContent::MoveCurtainGlow(float value) {
  for (const auto& part : machineCurtain) {
    engine::Material& material = part->GetOwnMaterial();
    Tween::To(
        material, [&material] { return material.glow; },
        [&material](float glow) { material.glow = glow; }, value, 0.8f);
  }
}

void BoutiqueShop3DContent::CanRotate(bool value) { dragRotate3D->CanRotate = value; }

void BoutiqueShop3DContent::DestroyEffect() { machine->DestroyEffect(); }

}  // namespace racer::athletes
