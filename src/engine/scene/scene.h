#pragma once

#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/scene/frame_hooks.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

// Everything that exists in the running game: the root objects and the frame hooks of their
// components. There is one scene; loading another by name replaces all roots but the persistent
// ones.
class Scene {
 public:
  static Scene& Instance();

  const std::vector<SceneObject*>& GetRoots() const { return roots; }
  // What lives as long as the process stands below it.
  SceneObject& GetPersistentRoot();
  // The first object with the name, roots first.
  SceneObject* Find(std::string_view name) const;

  const std::string& GetName() const { return name; }
  // Replaces the open scene at the end of this frame by the template of that name; then Loaded is
  // raised.
  void Load(std::string sceneName);
  bool IsLoading() const { return !nextName.empty(); }
  Event<const std::string&> Loaded;

  // Destroys everything, persistent objects too: the end of the process, and of each test.
  void Clear();

  // The loop's side: one call a frame phase.
  void BeginFrame();
  void RunFirstFrames() { firstFrame.Run(); }
  void RunFixedUpdates() { fixedUpdate.Run(); }
  void RunUpdates() { update.Run(); }
  void RunLateUpdates() { lateUpdate.Run(); }
  void EndFrame();

 private:
  friend class Component;
  friend class SceneObject;

  Scene();
  void AddHooks(Component& component);
  void RemoveHooks(Component& component);
  void Replace();

  std::vector<SceneObject*> roots;
  Ref<SceneObject> persistentRoot;
  std::string name, nextName;
  FrameHooks firstFrame, fixedUpdate, update, lateUpdate;
};

}  // namespace racer::engine
