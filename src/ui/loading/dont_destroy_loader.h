#pragma once

#include "engine/scene/scene_object.h"

namespace racer::ui {

// Part of the first scene. Creates the objects that live as long as the process, only once, even if
// the scene is loaded again.
class DontDestroyLoader : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> templates;

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(DontDestroyLoader, (Component), (templates), (), ())
};

}  // namespace racer::ui
