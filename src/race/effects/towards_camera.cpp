/*
 * Turns an object towards the camera in use, once a frame in the late update, and scales it by its
 * distance if largestAt is positive.
 */
#include "race/effects/towards_camera.h"

#include "engine/render/camera.h"
#include "race/stage/race_cameras.h"

namespace racer::race {

RACER_COMPONENT(TowardsCamera);

void TowardsCamera::OnLateUpdate() {
  const auto cameras = GameCameraManager::Instance();
  const engine::Camera* camera = cameras ? cameras->GetCurrentUseCamera() : nullptr;
  if (!camera) return;
  const engine::Vector3 way = camera->GetTransform().GetPosition() - GetTransform().GetPosition();
  GetTransform().SetRotation(engine::LookRotation(reverse ? -way : way));
  // At 5 m with a largestAt of 10, the scale is 0.5.
  if (largestAt > 0) GetTransform().SetLocalScale(GetScale(glm::length(way)));
}

}  // namespace racer::race
