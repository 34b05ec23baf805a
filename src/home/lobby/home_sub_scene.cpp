/*
 * Registers the scenes on the first frame, with the athlete scene inactive and the optional hub
 * scene active, and unregisters them on destruction.
 */
#include "home/lobby/home_sub_scene.h"

namespace racer::home {

RACER_COMPONENT(HomeSubScene);

void HomeSubScene::OnFirstFrame() {
  const auto manager = core::SubSceneManager::Instance();
  manager->RegisterScene(*athleteScene);
  athleteScene->DeactivateScene();
  if (!homeHubScene) return;
  manager->RegisterScene(*homeHubScene);
  manager->ActivateScene(*homeHubScene);
}

void HomeSubScene::OnDestroyed() {
  const auto manager = core::SubSceneManager::Instance();
  // The manager may be gone before this component is.
  if (!manager) return;
  if (athleteScene) manager->UnRegisterScene(*athleteScene);
  if (homeHubScene) manager->UnRegisterScene(*homeHubScene);
}

}  // namespace racer::home
