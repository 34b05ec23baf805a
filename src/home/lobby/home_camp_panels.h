#pragma once

#include <functional>

#include "engine/scene/scene_object.h"
#include "net/config/player_records.h"

namespace racer::home {

class NavBar;

// What the lobby shows only once the player has come far enough: tabs, career road, tasks.
class HomeCampModulePanel : public engine::Component {
 public:
  void SetUp(const std::function<void(net::ModuleType type, bool animated)>& click);
  void CheckModelUnlock();

 private:
  engine::Ref<engine::SceneObject> careerRoadObj, taskObj;
  engine::Ref<NavBar> navBar;

  BOOST_DESCRIBE_CLASS(HomeCampModulePanel, (Component), (), (), (careerRoadObj, taskObj, navBar))
};

// The dots and numbers that say where something new is.
class HomeCampRedDotPanel : public engine::Component {
 public:
  void SetUp();
  // Those of the settings belong to a feature that opens later.
  void CheckModelUnlock();

 private:
  engine::Ref<engine::SceneObject> settingRedDot, athleteRedDot, taskRedDot, shopRedDot,
      socialRedDot, mailRedDot, eventsRedDot;

  BOOST_DESCRIBE_CLASS(HomeCampRedDotPanel, (Component), (), (),
                       (settingRedDot, athleteRedDot, taskRedDot, shopRedDot, socialRedDot,
                        mailRedDot, eventsRedDot))
};

}  // namespace racer::home
