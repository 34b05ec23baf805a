/*
 * Decides which registered sub-scene is shown, by keeping a stack of the activated ones next to a
 * map of the registered ones. Activating a scene hides the current top and pushes the new one;
 * when the top is deactivated or unregistered, the scene below it is shown again. A scene has to
 * be registered first, because activation and deactivation ignore ids that are not in the map.
 * SubSceneBase makes these calls in the required order when its object is created and destroyed.
 */
#include "core/screen/sub_scene.h"

#include <algorithm>

#include "core/screen/sub_scene_base.h"

namespace racer::core {

RACER_COMPONENT(SubSceneManager);

void SubSceneManager::RegisterScene(ISubScene& subScene) {
  const int id = subScene.GetInstanceID();
  if (!SubSceneDic.contains(id)) SubSceneDic[id] = &subScene;
}

void SubSceneManager::UnRegisterScene(ISubScene& subScene) {
  if (SubSceneDic.erase(subScene.GetInstanceID()) == 0) return;
  // Has to be read before the erasure below, which changes the top.
  const bool wasTop = GetTop() == &subScene;
  // Erases all entries of the scene, since ActivateScene can push one that is already lower in the
  // stack.
  std::erase_if(SubSceneStack, [&](const auto& entry) { return entry.Get() == &subScene; });
  if (!wasTop) return;
  subScene.DeactivateScene();
  if (ISubScene* top = GetTop()) top->ActivateScene();
}

void SubSceneManager::ActivateScene(ISubScene& subScene) {
  if (!SubSceneDic.contains(subScene.GetInstanceID()) || GetTop() == &subScene) return;
  if (ISubScene* top = GetTop()) top->DeactivateScene();
  SubSceneStack.push_back(&subScene);
  subScene.ActivateScene();
}

void SubSceneManager::DeactivateScene(ISubScene& subScene) {
  if (!SubSceneDic.contains(subScene.GetInstanceID())) return;
  const bool wasTop = GetTop() == &subScene;
  subScene.DeactivateScene();
  RemoveFromStack(subScene);
  ISubScene* top = GetTop();
  if (wasTop && top) top->ActivateScene();
}

void SubSceneManager::ActivateScene(SubSceneType sceneType) {
  if (ISubScene* subScene = Find(sceneType)) ActivateScene(*subScene);
}

void SubSceneManager::DeactivateScene(SubSceneType sceneType) {
  if (ISubScene* subScene = Find(sceneType)) DeactivateScene(*subScene);
}

engine::Camera* SubSceneManager::GetCamera() const {
  const ISubScene* top = GetTop();
  return top ? top->GetSceneCamera() : nullptr;
}

engine::Camera* SubSceneManager::GetCamera(SubSceneType sceneType) const {
  const ISubScene* subScene = Find(sceneType);
  return subScene ? subScene->GetSceneCamera() : nullptr;
}

ISubScene* SubSceneManager::GetTop() const {
  return SubSceneStack.empty() ? nullptr : SubSceneStack.back().Get();
}

ISubScene* SubSceneManager::Find(SubSceneType sceneType) const {
  // If several registered scenes have this type, the first in the map is taken.
  for (const auto& [id, subScene] : SubSceneDic) {
    if (subScene && subScene->GetSceneType() == sceneType) return subScene.Get();
  }
  return nullptr;
}

void SubSceneManager::RemoveFromStack(const ISubScene& subScene) {
  const auto found = std::ranges::find_if(
      SubSceneStack, [&](const auto& entry) { return entry.Get() == &subScene; });
  if (found != SubSceneStack.end()) SubSceneStack.erase(found);
}

void SubSceneBase::ActivateByRegister() {
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->RegisterScene(*this);
    subScenes->ActivateScene(*this);
  }
}

void SubSceneBase::DeactivateByUnRegister() {
  // A repeated call does nothing, because the id has already left the map. That lets a screen call
  // this before the object is destroyed.
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->DeactivateScene(*this);
    subScenes->UnRegisterScene(*this);
  }
}

}  // namespace racer::core
