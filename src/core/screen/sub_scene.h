#pragma once

#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"

namespace racer::engine {
class Camera;
}

namespace racer::core {

enum class SubSceneType {
  HomeHub = 0,
  Athlete,
  Reward,
  Gacha,
  Boutique,
  HomeHubGame,
  HomeHubGameComplete,
  SelectAthlete
};

// A small 3D scene within the main scene, such as the stage of a dialog.
class ISubScene {
 public:
  virtual ~ISubScene() = default;
  virtual int GetInstanceID() const = 0;
  virtual SubSceneType GetSceneType() const = 0;
  virtual engine::Camera* GetSceneCamera() const = 0;  // may be null
  virtual void ActivateScene() = 0;
  virtual void DeactivateScene() = 0;
};

// Keeps a stack of activated sub-scenes. Only the topmost is shown.
class SubSceneManager : public engine::MonoSingleton<SubSceneManager> {
 public:
  void RegisterScene(ISubScene& subScene);
  void UnRegisterScene(ISubScene& subScene);
  void ActivateScene(ISubScene& subScene);
  void DeactivateScene(ISubScene& subScene);
  void ActivateScene(SubSceneType sceneType);
  void DeactivateScene(SubSceneType sceneType);
  // Returns the camera of the topmost sub-scene, or null.
  engine::Camera* GetCamera() const;
  engine::Camera* GetCamera(SubSceneType sceneType) const;

 private:
  ISubScene* GetTop() const;
  ISubScene* Find(SubSceneType sceneType) const;
  void RemoveFromStack(const ISubScene& subScene);

  std::vector<engine::Ref<ISubScene>> SubSceneStack;
  engine::OrderedMap<int, engine::Ref<ISubScene>> SubSceneDic;

  BOOST_DESCRIBE_CLASS(SubSceneManager, (Component), (), (), ())
};

}  // namespace racer::core
