/*
 * Spins a die until StopRotation sets its result. The value of showDicePoint selects what OnUpdate
 * does: at 0 the die turns, otherwise content is turned to the camera on each update.
 */
#include "race/effects/dice_effect.h"

#include "core/kits/collection_kit.h"
#include "engine/loop/time.h"
#include "engine/render/camera.h"
#include "race/stage/race_cameras.h"

namespace racer::race {

RACER_COMPONENT(DiceEffect);

namespace {

constexpr engine::Vector3 InitialRotation{45, 0, 45}, DiceContentCompleteRotation{-15, 0, 45};

}  // namespace

void DiceEffect::Play() {
  BaseEffect::Play();
  angleY = 0;
  showDicePoint = 0;
  diceFbx->GetTransform().SetLocalEuler(InitialRotation);
  diceContent->GetTransform().SetLocalEuler({0, 0, 0});
}

void DiceEffect::OnUpdate() {
  BaseEffect::OnUpdate();
  // The base update may call Recycle, which destroys this object.
  if (!IsAlive()) return;
  if (showDicePoint == 0) {
    // At 540 degrees per second, a frame of 0.02 seconds adds 10.8 degrees.
    angleY += engine::Time::Delta() * rotationSpeed;
    diceFbx->GetTransform().SetLocalEuler(InitialRotation + engine::Vector3(0, angleY, 0));
    return;
  }
  const auto cameras = GameCameraManager::Instance();
  const engine::Camera* camera = cameras ? cameras->GetCurrentUseCamera() : nullptr;
  if (camera) content->GetTransform().LookAt(camera->GetTransform().GetPosition());
}

void DiceEffect::StopRotation(int dicePoint) {
  showDicePoint = dicePoint;
  diceContent->GetTransform().SetLocalEuler(DiceContentCompleteRotation);
  // The list starts with the rotation for 1, so a 3 reads index 2.
  diceFbx->GetTransform().SetLocalEuler(
      core::CollectionKit::GetElementSafe(dicePointAngle, dicePoint - 1));
}

}  // namespace racer::race
