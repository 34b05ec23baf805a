#pragma once

#include "roster/model/game_base_scene.h"

namespace racer::athletes {

// The stage on which an athlete reacts to the result of an attempt to gain a star.
class UpgradeResScene : public roster::GameBaseScene {
 public:
  engine::Ref<engine::SceneObject> flowers;  // confetti for a success

 private:
  BOOST_DESCRIBE_CLASS(UpgradeResScene, (GameBaseScene), (flowers), (), ())
};

}  // namespace racer::athletes
