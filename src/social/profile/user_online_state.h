#pragma once

#include "engine/ui/canvas_group.h"
#include "engine/ui/layout_element.h"
#include "social/user/user_state_mgr.h"

namespace racer::social {

// Shows whether a player is online, or nothing if that is unknown. Templates: social/online_line,
// social/online_dot.
class UserOnlineState : public engine::Component {
 public:
  void Setup(const std::string& userId);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void SetStateView();
  void OnStateUpdate(const EventUserStateUpdate& update);

  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::LayoutElement> layout;  // takes up no space while the state is unknown
  engine::Ref<engine::SceneObject> online, offline;
  std::string UserId;

  BOOST_DESCRIBE_CLASS(UserOnlineState, (Component), (), (), (canvasGroup, layout, online, offline))
};

}  // namespace racer::social
