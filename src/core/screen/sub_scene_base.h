#pragma once

#include "core/screen/sub_scene.h"

namespace racer::core {

// A sub-scene with its own object. It is shown from its creation until another sub-scene covers it.
class SubSceneBase : public engine::Component, public ISubScene {
 public:
  int GetInstanceID() const override { return GetInstanceId(); }
  void ActivateScene() override { GetObject().SetActive(true); }
  void DeactivateScene() override { GetObject().SetActive(false); }

  void ActivateByRegister();
  // Hides the sub-scene. Called when it is destroyed; screens can call it earlier.
  void DeactivateByUnRegister();

  // Overrides must call these.
  void OnCreated() override { ActivateByRegister(); }
  void OnDestroyed() override { DeactivateByUnRegister(); }

 private:
  BOOST_DESCRIBE_CLASS(SubSceneBase, (Component), (), (), ())
};

}  // namespace racer::core
