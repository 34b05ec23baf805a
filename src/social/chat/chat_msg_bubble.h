#pragma once

#include "social/chat/chat_const.h"
#include "social/chat/chat_content.h"
#include "ui/bubbles/tips_bubble.h"

namespace racer::social {

// The menu of a message: copy, quote, mention, revoke or delete it.
class ChatMsgBubble : public ui::TipsBubbleBase {
 public:
  engine::Event<const ChatContentData&, OperationType> onOperationEvent;

  // Shows the menu above the message.
  void Show(engine::RectTransform& at, const ChatContentData& data);
  void OnCopyClick() { Choose(OperationType::Copy); }
  void OnQuoteClick() { Choose(OperationType::Quote); }
  void OnMentionClick() { Choose(OperationType::Mention); }
  void OnRevokeClick() { Choose(OperationType::Revoke); }
  void OnDeleteClick() { Choose(OperationType::Delete); }

 private:
  void Choose(OperationType operation);

  std::vector<engine::Ref<engine::SceneObject>> revokes;  // only for the player's own messages
  engine::Ref<engine::SceneObject> mention;               // only in groups
  ChatContentData Data;

  BOOST_DESCRIBE_CLASS(ChatMsgBubble, (TipsBubbleBase),
                       (OnCopyClick, OnQuoteClick, OnMentionClick, OnRevokeClick, OnDeleteClick),
                       (), (revokes, mention))
};

}  // namespace racer::social
