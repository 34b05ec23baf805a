/*
 * Looks up the interface camera by name among the cameras below the active roots of the scene.
 */
#include "core/screen/ui_camera.h"

#include <boost/algorithm/string/predicate.hpp>

#include "engine/scene/scene.h"

namespace racer::core {

RACER_COMPONENT(UICamera);

engine::Camera* UICamera::GetUICamera() {
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    if (!root->IsActive()) continue;
    for (engine::Camera* camera : root->GetComponentsInChildren<engine::Camera>()) {
      if (boost::istarts_with(camera->GetName(), "uicam")) return camera;
    }
  }
  return nullptr;
}

// The search runs once, here, so UiCam does not follow cameras that appear later.
void UICamera::OnCreated() {
  Current = this;
  UiCam = GetUICamera();
}

}  // namespace racer::core
