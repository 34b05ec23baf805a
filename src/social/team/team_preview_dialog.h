/*
 * Declares the window for the team's chat and the panel inside it that writes to a group. The
 * dialog finds the group and calls Init, and the panel keeps the ID for OnSendClick, so Init has
 * to come before the first message.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "social/chat/chat_field.h"
#include "social/groups/local_group.h"
#include "social/team/team_screens.h"

namespace racer::social {

// A group's chat outside the chat dialog. Only members can write.
class GroupChatPanel : public engine::Component {
 public:
  void Init(const std::string& groupId, std::int32_t sessionType);
  void OnSendClick();

 private:
  engine::Ref<ChatField> chatField;
  std::string GroupId;

  BOOST_DESCRIBE_CLASS(GroupChatPanel, (Component), (OnSendClick), (), (chatField))
};

class TeamPreviewDialog : public core::Dialog<> {
 public:
  void Show() override;
  // Opens the team's screen.
  void OnTeamUpClick();

 private:
  void SetView();
  void OnJoinedGroupDeleted(const LocalGroup& group);

  engine::Ref<engine::SceneObject> emptyPanel;
  engine::Ref<GroupChatPanel> chatPanel;
  // The team on display, or empty if there is none.
  std::string groupID;

  BOOST_DESCRIBE_CLASS(TeamPreviewDialog, (Dialog<>), (OnTeamUpClick), (), (emptyPanel, chatPanel))
};

}  // namespace racer::social
