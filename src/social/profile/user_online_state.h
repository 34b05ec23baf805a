#pragma once

#include "engine/ui/canvas_group.h"
#include "engine/ui/layout_element.h"
#include "social/user/user_state_mgr.h"

namespace racer::social {

// Whether a player is online; nothing for those of whom the server doesn't tell. The templates are
// "social/online_line" and "social/online_dot".
class UserOnlineState : public engine::Component {
 public:
  void Setup(const std::string& userId);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void SetStateView();
  void OnStateUpdate(const EventUserStateUpdate& update);

  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::LayoutElement> layout;  // leaves its place to others while unknown
  engine::Ref<engine::SceneObject> online, offline;
  std::string UserId;

  BOOST_DESCRIBE_CLASS(UserOnlineState, (Component), (), (), (canvasGroup, layout, online, offline))
};

}  // namespace racer::social
