#pragma once

#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/scene/frame_hooks.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

// The root objects of the running game, and the frame hooks of their components. There is one
// scene; Load replaces all roots but persistent ones.
class Scene {
 public:
  static Scene& Instance();

  const std::vector<SceneObject*>& GetRoots() const { return roots; }
  // Parent of the objects that exist until the process ends.
  SceneObject& GetPersistentRoot();
  // Returns the first object with that name, roots first, or null.
  SceneObject* Find(std::string_view name) const;

  const std::string& GetName() const { return name; }
  // At the end of this frame, replaces the scene with the template of that name and raises Loaded.
  void Load(std::string sceneName);
  bool IsLoading() const { return !nextName.empty(); }
  Event<const std::string&> Loaded;

  // Destroys everything, including persistent objects. Called when the process or a test ends.
  void Clear();

  // Called by the main loop in each frame.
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
