#pragma once

#include "net/db/local_user.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_input.h"
#include "social/chat/chat_list.h"
#include "social/chat/chat_member_drop_down.h"
#include "social/chat/chat_msg_bubble.h"

namespace racer::social {

// A conversation with everything that is needed to read and write it. Used by the chat dialog and
// the team's screen. Template: chat/field.
class ChatField : public engine::Component {
 public:
  // `source` is the ID of the other player or of the group. `type` is a session type, such as
  // ChatConst::SingleChatType.
  void Enter(const std::string& source, std::int32_t type, const net::LocalUser& self);
  void ClearData();
  void OnSendMessage();
  // `height` is that of the phone's keyboard in pixels, or 0 if it is hidden.
  void OnKeyBoardChanged(float height);
  void OnSizeChanged();

  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  const char* GetSendError() const;  // why the message cannot be sent, or null
  void MarkRead();
  void PreLoadHistoryMessage();
  bool IsHere(const MsgStruct& message) const;
  void ShowMessage(const MsgStruct& message);
  void OnMenuClosed();
  void OnSelectedAtOption();
  void OnMsgOperation(const ChatContentData& data, OperationType operation);

  void EventRecvNewMessage(const MsgStruct& message);
  void EventRevokeMessage(const MsgStruct& revoke);
  void EventSendMessageError(const pb::MsgDataResp* reply, const MsgStruct* message);

  engine::Ref<ChatList> chatList;
  engine::Ref<engine::RectTransform> chatContent;  // the area of the messages
  engine::Vector2 offset{0, 8};                    // between the input and the messages
  engine::Ref<ChatInput> chatInput;
  engine::Ref<ChatMemberDropDown> dropDown;
  engine::Ref<ChatMsgBubble> bubble;

  std::shared_ptr<MsgStruct> localMsgStruct;  // the message being written
  std::string sourceId;
  std::int32_t sessionType = 0;
  net::LocalUser selfData;
  bool scrollsLater = false;  // to a message that arrived while the menu was open
  float keyboardHeight = 0;
  engine::Vector2 shownSize{0};

  BOOST_DESCRIBE_CLASS(ChatField, (Component), (OnSendMessage, OnKeyBoardChanged), (offset),
                       (chatList, chatContent, chatInput, dropDown, bubble))
};

}  // namespace racer::social
