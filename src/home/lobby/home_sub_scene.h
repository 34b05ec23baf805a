#pragma once

#include "core/screen/sub_scene.h"

namespace racer::home {

// The 3D scenes behind the lobby: the living room, and the stage on which screens show athletes.
class HomeSubScene : public engine::Component {
 public:
  void OnFirstFrame() override;
  void OnDestroyed() override;

 private:
  engine::Ref<core::ISubScene> athleteScene, homeHubScene;

  BOOST_DESCRIBE_CLASS(HomeSubScene, (Component), (), (), (athleteScene, homeHubScene))
};

}  // namespace racer::home
