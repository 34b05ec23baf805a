/*
 * Keeps the root objects and runs the frame hooks of their components. Components enter and leave
 * the hook lists through AddHooks and RemoveHooks when they start and stop, and BeginFrame lets
 * the newcomers in. Load only notes a name; EndFrame does the replacement, after the frame's hooks
 * have run.
 */
#include "engine/scene/scene.h"

#include "engine/base/log.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"

namespace racer::engine {

Scene& Scene::Instance() {
  static Scene* scene = new Scene();
  return *scene;
}

Scene::Scene()
    : firstFrame(&Component::RunFirstFrame, "OnFirstFrame"),
      fixedUpdate(&Component::OnFixedUpdate, "OnFixedUpdate"),
      update(&Component::OnUpdate, "OnUpdate"),
      lateUpdate(&Component::OnLateUpdate, "OnLateUpdate") {}

SceneObject& Scene::GetPersistentRoot() {
  if (!persistentRoot) {
    persistentRoot = &SceneObject::Create("Persistent");
    persistentRoot->SetIsPersistent(true);
  }
  return *persistentRoot;
}

SceneObject* Scene::Find(std::string_view wanted) const {
  for (SceneObject* root : roots) {
    // Checks all roots first, so a root wins over a deeper object of the same name.
    if (root->GetName() == wanted) return root;
  }
  for (SceneObject* root : roots) {
    if (SceneObject* found = root->Find(wanted)) return found;
  }
  return nullptr;
}

void Scene::AddHooks(Component& component) {
  const std::uint8_t hooks = component.componentType->hooks;
  if (hooks & ComponentType::FirstFrame && !component.hadFirstFrame) firstFrame.Add(component);
  if (hooks & ComponentType::Fixed) fixedUpdate.Add(component);
  if (hooks & ComponentType::Update) update.Add(component);
  if (hooks & ComponentType::Late) lateUpdate.Add(component);
}

// The conditions must mirror AddHooks, or a stopped component would stay in a list.
void Scene::RemoveHooks(Component& component) {
  const std::uint8_t hooks = component.componentType->hooks;
  if (hooks & ComponentType::FirstFrame && !component.hadFirstFrame) firstFrame.Remove(component);
  if (hooks & ComponentType::Fixed) fixedUpdate.Remove(component);
  if (hooks & ComponentType::Update) update.Remove(component);
  if (hooks & ComponentType::Late) lateUpdate.Remove(component);
}

void Scene::BeginFrame() {
  firstFrame.Refresh();
  fixedUpdate.Refresh();
  update.Refresh();
  lateUpdate.Refresh();
}

void Scene::Load(std::string sceneName) { nextName = std::move(sceneName); }

void Scene::EndFrame() {
  if (IsLoading()) Replace();
}

void Scene::Replace() {
  // Clears nextName before any hook or Loaded subscriber runs, so a Load called by one of them
  // stays pending for the next EndFrame.
  name = std::exchange(nextName, {});
  // Iterates over a copy, because destroying a root removes it from roots.
  for (SceneObject* root : std::vector<SceneObject*>(roots)) {
    if (!root->IsPersistent()) Destroy(root);
  }
  if (const SceneObject* source = FindTemplate(name)) {
    // Instantiate appends "(Clone)" to the name, so the template's name is restored.
    Instantiate(*source).SetName(source->GetName());
  } else {
    LogError(fmt::format("There is no scene \"{}\"", name));
  }
  Loaded.Raise(name);
}

void Scene::Clear() {
  while (!roots.empty()) Destroy(roots.back());
  nextName.clear();
  Loaded.Clear();
  FreeDestroyedObjects();
}

}  // namespace racer::engine
