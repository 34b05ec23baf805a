#pragma once

#include "engine/scene/scene_object.h"

namespace racer::ui {

// Stands in the first scene and makes what must live as long as the process, once, however often
// that scene is loaded.
class DontDestroyLoader : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> templates;

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(DontDestroyLoader, (Component), (templates), (), ())
};

}  // namespace racer::ui
