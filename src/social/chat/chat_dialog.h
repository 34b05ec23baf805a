/*
 * Splits a chat window in two: the dialog handles opening, going back and group membership, while
 * the panel shows the header and passes the conversation to a ChatField.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "social/chat/chat_field.h"
#include "social/chat/chat_screens.h"
#include "social/groups/membership_guard.h"
#include "social/profile/user_head_frame.h"

namespace racer::social {

struct ChatPanelVM {
  // SourceId is the other player's ID in a single chat, otherwise the group's.
  std::string Title, SourceId;
  std::int32_t SessionType = 0;
};

// A conversation, with the name and avatar of the other player or the group above it.
class ChatPanel : public engine::Component {
 public:
  void Enter(const ChatPanelVM& viewModel);
  // Until the next Enter, the field ignores new messages.
  void Leave() { chatField->ClearData(); }

 private:
  engine::Ref<UserNameText> userName;
  // Enter shows either this or groupHead, never both.
  engine::Ref<UserHeadFrame> userHead;
  engine::Ref<ClanAvatarFrame> groupHead;
  engine::Ref<ChatField> chatField;

  BOOST_DESCRIBE_CLASS(ChatPanel, (Component), (), (), (userName, userHead, groupHead, chatField))
};

class ChatDialog : public core::Dialog<ChatDialogCtx> {
 public:
  void Show() override;
  void OnBackClick();

 private:
  engine::Ref<ChatPanel> chatPanel;
  MembershipGuard membershipGuard;

  BOOST_DESCRIBE_CLASS(ChatDialog, (Dialog<ChatDialogCtx>), (OnBackClick), (), (chatPanel))
};

}  // namespace racer::social
