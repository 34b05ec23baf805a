#pragma once

#include <functional>

#include "engine/scene/scene_object.h"
#include "net/config/player_records.h"

namespace racer::home {

class NavBar;

// The parts of the lobby that must be unlocked first: tabs, career road and tasks.
class HomeCampModulePanel : public engine::Component {
 public:
  void SetUp(const std::function<void(net::ModuleType type, bool animated)>& click);
  void CheckModelUnlock();

 private:
  engine::Ref<engine::SceneObject> careerRoadObj, taskObj;
  engine::Ref<NavBar> navBar;

  BOOST_DESCRIBE_CLASS(HomeCampModulePanel, (Component), (), (), (careerRoadObj, taskObj, navBar))
};

// The red dots of the lobby, with their numbers.
class HomeCampRedDotPanel : public engine::Component {
 public:
  void SetUp();
  // Hides the dot of the settings until its feature is unlocked.
  void CheckModelUnlock();

 private:
  engine::Ref<engine::SceneObject> settingRedDot, athleteRedDot, taskRedDot, shopRedDot,
      socialRedDot, mailRedDot, eventsRedDot;

  BOOST_DESCRIBE_CLASS(HomeCampRedDotPanel, (Component), (), (),
                       (settingRedDot, athleteRedDot, taskRedDot, shopRedDot, socialRedDot,
                        mailRedDot, eventsRedDot))
};

}  // namespace racer::home
