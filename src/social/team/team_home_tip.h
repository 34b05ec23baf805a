#pragma once

#include "engine/scene/scene_object.h"
#include "social/groups/local_group.h"

namespace racer::social {

// Shown in the home while the player is in a team. Opens the team's chat. Template: team/home_tip.
class TeamHomeTip : public engine::Component {
 public:
  void OnTipClick();
  void OnCreated() override;

 private:
  void Setup();
  void OnGroupChange(const LocalGroup& group);

  engine::Ref<engine::SceneObject> tipItem;

  BOOST_DESCRIBE_CLASS(TeamHomeTip, (Component), (OnTipClick), (), (tipItem))
};

}  // namespace racer::social
