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
  static constexpr char s_MAIN[] = "Main";                 // the engine's only scene
  static constexpr char c_Camp[] = "Scenes/Camp";          // the player's home
  static constexpr char c_RunCamp[] = "Scenes/RunCamp";    // a race
  static constexpr char m_TrackMap[] = "Scenes/TrackMap";  // the track, on top of RunCamp
};

// A scene that is shown or loading.
struct SceneInfo {
  explicit SceneInfo(std::string name) : name(std::move(name)) {}

  const std::string name;
  engine::Ref<engine::SceneObject> obj;  // null until loaded
  std::uint32_t loads = 0;
};

// Switches between the scenes of the game: home, race camp and track. They are templates that are
// instantiated within the engine's only scene. One scene is current, and more scenes can be added
// on top of it. Old scenes are destroyed part by part, one per frame, to avoid a long frame.
class SceneMag : public PersistentSingleton<SceneMag> {
 public:
  // Whether new scenes are created part by part, one part per frame. Components on the template's
  // root are ignored then, and the parts cannot refer to each other.
  bool isAsync = false;

  // Replaces the engine's scene with "Main".
  void LoadEngineMainScene(std::function<void()> onLoaded = nullptr);

  // Unloads the current scenes and shows this one as soon as it has loaded. If several scenes are
  // requested, the scene that finishes loading last stays. LoadScene and AddScene return whether
  // the scene has to load first. They throw if it is already loading or is not one of Scenes.
  bool LoadScene(const std::string& scene);
  // Shows the scene on top of the current scene, or of the scene that is loading.
  bool AddScene(const std::string& scene);
  // With preUnload, the scenes stay visible until the next unload, but can already be loaded again.
  void UnloadCurrentScene(bool preUnload = false);
  // Destroys all scenes, including those that are loading. Called at logout.
  void Clear();

  // Returns the root of the current scene, or null.
  engine::SceneObject* GetCurrent() const { return current ? current->obj.Get() : nullptr; }
  bool IsCurrent(std::string_view scene) const { return current && current->name == scene; }
  bool IsLoading() const { return !loadingScenes.empty(); }

  // Visits these scenes and all that can be reached from them, breadth-first. Depths start at 1.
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

  std::map<std::string, Info> allScenes;  // shown or loading
  std::vector<Info> loadingScenes;
  Info current;
  std::vector<Info> additiveScenes;
  std::vector<engine::Ref<engine::SceneObject>> needUnloadScene;  // still shown, to be unloaded
  std::vector<std::function<void()>> mainSceneActions;

  BOOST_DESCRIBE_CLASS(SceneMag, (Component), (isAsync), (), ())
};

}  // namespace racer::ui
