#pragma once

#include "core/screen/sub_scene.h"

namespace racer::core {

// A sub-scene with an object of its own, which is live from the start until another one covers it.
class SubSceneBase : public engine::Component, public ISubScene {
 public:
  int GetInstanceID() const override { return GetInstanceId(); }
  void ActivateScene() override { GetObject().SetActive(true); }
  void DeactivateScene() override { GetObject().SetActive(false); }

  void ActivateByRegister();
  // Also for screens that let their scene go before they destroy it.
  void DeactivateByUnRegister();

  // Classes that override these call them too.
  void OnCreated() override { ActivateByRegister(); }
  void OnDestroyed() override { DeactivateByUnRegister(); }

 private:
  BOOST_DESCRIBE_CLASS(SubSceneBase, (Component), (), (), ())
};

}  // namespace racer::core
