/*
 * Remembers the camera's position and orthographic size on creation, so that ResetCamera can undo
 * later movement and zoom when the lineup panel is set up again.
 */
#include "modes/selection/select_many_scene.h"

#include "engine/render/camera.h"

namespace racer::modes {

RACER_COMPONENT(SelectManyScene);

engine::Camera* SelectManyScene::GetSceneCamera() const { return Camera.Get(); }

void SelectManyScene::OnCreated() {
  SubSceneBase::OnCreated();
  cameraDefPos = Camera->GetTransform().GetPosition();
  orthographicSize = Camera->orthographicSize;
}

void SelectManyScene::ResetCamera() {
  Camera->GetTransform().SetPosition(cameraDefPos);
  Camera->orthographicSize = orthographicSize;
}

}  // namespace racer::modes
