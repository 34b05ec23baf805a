#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/task/task.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

struct Scenes {
  static constexpr char s_MAIN[] = "Main";                 // the one scene of the engine
  static constexpr char c_Camp[] = "Scenes/Camp";          // the player's home
  static constexpr char c_RunCamp[] = "Scenes/RunCamp";    // a race …
  static constexpr char m_TrackMap[] = "Scenes/TrackMap";  // … and the track on top of it
};

// One showing of a template scene.
struct SceneInfo {
  explicit SceneInfo(std::string name) : name(std::move(name)) {}

  const std::string name;
  engine::Ref<engine::SceneObject> obj;  // once it is there
  std::uint32_t loads = 0;
};

// What the player knows as scenes (home, race camp, track) are templates that come and go inside
// the engine's one scene. One of them is current, others may lie on top of it; taking the next one
// clears them away, a part each frame, so that no frame is long.
class SceneMag : public PersistentSingleton<SceneMag> {
 public:
  // Also makes a new scene part by part, one each frame. Then only what stands below the template's
  // root counts, and its parts cannot refer to each other.
  bool isAsync = false;

  // Replaces the engine's scene by "Main".
  void LoadEngineMainScene(std::function<void()> onLoaded = nullptr);

  // Puts away what is shown and shows this one as soon as it is there. Of several requests the one
  // that is ready last stays. These return whether there is something to wait for; they throw when
  // the scene is on its way already, or is none of Scenes.
  bool LoadScene(const std::string& scene);
  // Shows this one over the current scene, or over the one that is on its way.
  bool AddScene(const std::string& scene);
  // With preUnload what is shown stays until the next unloading, while its scenes can be made anew.
  void UnloadCurrentScene(bool preUnload = false);
  // Also forgets the scenes that are on their way: the end of a login.
  void Clear();

  // The root of the current scene; null while there is none.
  engine::SceneObject* GetCurrent() const { return current ? current->obj.Get() : nullptr; }
  bool IsCurrent(std::string_view scene) const { return current && current->name == scene; }
  bool IsLoading() const { return !loadingScenes.empty(); }

  // Walks the ways from scene to scene: these first, then all that they lead to, nearest first.
  // Depths count from 1.
  static void BFS(std::vector<std::string> link,
                  const std::function<void(const std::string& scene, int depth)>& callback);

  void OnCreated() override;

 private:
  using Info = std::shared_ptr<SceneInfo>;

  Info GetOrCreate(const std::string& scene);
  void PreLoadScene(Info info, bool isAdditive);
  engine::Task<> Load(Info info, bool isAdditive);
  void Show(const Info& info, bool isAdditive);
  void OnSceneLoaded(const std::string& scene);

  std::map<std::string, Info> allScenes;  // shown or on their way
  std::vector<Info> loadingScenes;
  Info current;
  std::vector<Info> additiveScenes;
  std::vector<engine::Ref<engine::SceneObject>> needUnloadScene;  // shown, but no longer of use
  std::vector<std::function<void()>> mainSceneActions;

  BOOST_DESCRIBE_CLASS(SceneMag, (Component), (isAsync), (), ())
};

}  // namespace racer::ui
