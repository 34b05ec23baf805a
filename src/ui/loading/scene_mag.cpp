/*
 * Shows game scenes as instances of templates, with one current scene and others on top of it. A
 * request looks up the shared SceneInfo of its name and shows the instance if there is one;
 * otherwise a coroutine creates it later and then shows it. Unloading moves the instances from
 * their SceneInfo to needUnloadScene, hides them together and destroys them step by step. Clear
 * stops waiting loads by raising the counter in their SceneInfo.
 */
#include "ui/loading/scene_mag.h"

#include "core/kits/collection_kit.h"
#include "engine/base/log.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/task/load_ticket.h"
#include "engine/task/waits.h"

namespace racer::ui {

RACER_COMPONENT(SceneMag);

namespace {

using engine::SceneObject;

// Each scene with the scenes that can be reached from it.
const std::map<std::string, std::vector<std::string>> sceneMap = {
    {Scenes::c_Camp, {Scenes::m_TrackMap, Scenes::c_RunCamp}},
    {Scenes::m_TrackMap, {}},
    {Scenes::c_RunCamp, {}}};

// Creates the scene inactive, so that its components start only when it is shown and current.
engine::Ref<SceneObject> InstantiateNow(const SceneObject& source) {
  SceneObject& scene = engine::InstantiateDormant(source);
  scene.SetActive(false);
  // Attached at the top level only after it was deactivated, so it arrives there inactive.
  scene.SetParent(nullptr, false);
  return &scene;
}

// Creates the children of the template below a new root, one per frame.
engine::Task<engine::Ref<SceneObject>> InstantiateAsync(engine::Ref<const SceneObject> source) {
  engine::Ref<SceneObject> root = &SceneObject::Create(source->GetName());
  root->SetActive(false);
  const engine::Transform& pose = source->GetTransform();
  root->GetTransform().SetLocalPosition(pose.GetLocalPosition());
  root->GetTransform().SetLocalRotation(pose.GetLocalRotation());
  root->GetTransform().SetLocalScale(pose.GetLocalScale());
  // Both are checked again after each wait, because either may be destroyed meanwhile. Three
  // children take three frames.
  for (std::size_t i = 0; source && root && i < source->GetChildren().size(); ++i) {
    const SceneObject& child = *source->GetChildren()[i];
    engine::Instantiate(child, root.Get()).SetName(child.GetName());
    co_await engine::NextFrame();
  }
  co_return root;
}

// Takes the list by value, because the coroutine still needs it after the caller has returned.
engine::Task<> DestroyAsync(std::vector<engine::Ref<SceneObject>> scenes) {
  for (const engine::Ref<SceneObject>& scene : scenes) {
    if (!scene) continue;
    // Loops over a copy, since the list of children may change while the loop spans several
    // frames.
    const auto& children = scene->GetChildren();
    for (const engine::Ref<SceneObject>& child :
         std::vector<engine::Ref<SceneObject>>(children.begin(), children.end())) {
      engine::Destroy(child);
      co_await engine::NextFrame();
    }
    engine::Destroy(scene);
  }
}

}  // namespace

void SceneMag::OnCreated() {
  PersistentSingleton::OnCreated();
  engine::Scene::Instance().Loaded += engine::Bind<&SceneMag::OnSceneLoaded>(this);
}

void SceneMag::LoadEngineMainScene(std::function<void()> onLoaded) {
  if (onLoaded) mainSceneActions.push_back(std::move(onLoaded));
  engine::Scene::Instance().Load(Scenes::s_MAIN);
}

void SceneMag::OnSceneLoaded(const std::string& scene) {
  if (scene != Scenes::s_MAIN) return;
  // The list is emptied first, so an action that calls LoadEngineMainScene again waits for the
  // next load and does not disturb this loop.
  for (const auto& action : std::exchange(mainSceneActions, {})) {
    engine::Guard("main scene", action);
  }
}

bool SceneMag::LoadScene(const std::string& scene) {
  // This also drops the entry in allScenes, so requesting the current scene again creates a new
  // instance.
  if (current) UnloadCurrentScene();
  const Info info = GetOrCreate(scene);
  if (info->obj) {
    Show(info, false);
    return false;
  }
  PreLoadScene(info, false);
  return true;
}

bool SceneMag::AddScene(const std::string& scene) {
  // A scene that is still loading is enough, so LoadScene and AddScene can be called in a row.
  if (!current && loadingScenes.empty()) {
    engine::LogError("没有主场景");
    return false;
  }
  const Info info = GetOrCreate(scene);
  if (info->obj) {
    Show(info, true);
    return false;
  }
  PreLoadScene(info, true);
  return true;
}

SceneMag::Info SceneMag::GetOrCreate(const std::string& scene) {
  if (!sceneMap.contains(scene)) throw std::invalid_argument("Map中不存在此场景信息");
  Info& info = allScenes[scene];
  if (!info) info = std::make_shared<SceneInfo>(scene);
  return info;
}

void SceneMag::PreLoadScene(Info info, bool isAdditive) {
  if (std::ranges::find(loadingScenes, info) != loadingScenes.end()) {
    throw std::invalid_argument(info->name + " is being loaded already");
  }
  // Listed before the task starts, so that IsLoading and a repeated request see it at once.
  loadingScenes.push_back(info);
  engine::StartTask(*this, Load(std::move(info), isAdditive));
}

// Holds its own share of the info, which stays valid when Clear removes it from the maps.
engine::Task<> SceneMag::Load(Info info, bool isAdditive) {
  const engine::LoadTicket ticket(*this, info->loads);
  co_await engine::EndOfFrame();  // so that the scene has started when it is first rendered
  if (!ticket) co_return;
  engine::Ref<SceneObject> scene;
  if (const SceneObject* source = engine::FindTemplate(info->name)) {
    if (isAsync) {
      scene = co_await InstantiateAsync(source);
    } else {
      scene = InstantiateNow(*source);
    }
  } else {
    engine::LogError(fmt::format("There is no scene \"{}\"", info->name));
  }
  // Clear may have run during the creation. The instance is not in info->obj yet, so only this
  // coroutine can destroy it.
  if (!ticket) {
    engine::Destroy(scene);
    co_return;
  }
  // Also done when the template was not found. The entry then stays without an object, and a later
  // request tries to load it again.
  std::erase(loadingScenes, info);
  info->obj = scene;
  if (scene) Show(info, isAdditive);
}

void SceneMag::Show(const Info& info, bool isAdditive) {
  if (isAdditive) {
    additiveScenes.push_back(info);
  } else {
    // Without a current scene, additive scenes stay: if TrackMap is added while RunCamp loads and
    // finishes first, it remains when RunCamp appears.
    if (current) UnloadCurrentScene();
    current = info;
  }
  info->obj->SetActive(true);
}

void SceneMag::UnloadCurrentScene(bool preUnload) {
  std::vector<Info> ending = std::exchange(additiveScenes, {});
  if (current) ending.insert(ending.begin(), current);
  for (const Info& info : ending) {
    // Keeps the entry if the scene has been requested again after a preUnload.
    if (const auto known = allScenes.find(info->name); known != allScenes.end()) {
      if (known->second == info) allScenes.erase(known);
    }
    // Leaves null in the info, so an unload after a preUnload adds a null entry for the current
    // scene. The loops that hide and destroy therefore check for null.
    needUnloadScene.push_back(std::exchange(info->obj, nullptr));
  }
  if (preUnload) return;
  current = nullptr;
  for (const engine::Ref<SceneObject>& scene : needUnloadScene) {
    if (scene) scene->SetActive(false);
  }
  engine::StartTask(DestroyAsync(std::exchange(needUnloadScene, {})));
}

// Duplicates are removed within a level only. Starting from Camp, it visits Camp at depth 1, then
// TrackMap and RunCamp at depth 2. sceneMap must not contain cycles, or this would not end.
void SceneMag::BFS(std::vector<std::string> link,
                   const std::function<void(const std::string& scene, int depth)>& callback) {
  for (int depth = 1; !link.empty(); ++depth) {
    std::vector<std::string> next;
    for (const std::string& scene : link) {
      callback(scene, depth);
      for (const std::string& reached : sceneMap.at(scene)) {
        core::CollectionKit::AddNoContains(next, reached);
      }
    }
    link = std::move(next);
  }
}

// Destroys everything at once, because nothing may keep running after the logout.
void SceneMag::Clear() {
  // With preUnload, the instances are only collected, so no gradual destruction starts and current
  // must be reset here.
  UnloadCurrentScene(true);
  current = nullptr;
  for (const engine::Ref<SceneObject>& scene : std::exchange(needUnloadScene, {})) Destroy(scene);
  for (const Info& info : std::exchange(loadingScenes, {})) {
    // Expires the ticket of the waiting Load, which then ends without showing anything.
    ++info->loads;
    allScenes.erase(info->name);
  }
}

}  // namespace racer::ui
