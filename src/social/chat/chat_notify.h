#pragma once

#include "net/push/routes.h"
#include "social/chat/msg_struct.h"

namespace racer::social {

struct ChatNotifyListener {
  engine::Event<const MsgStruct&> OnRecvNewMessage;  // stored, and counted in its conversation
  // Its Content is the id of the message that was taken back.
  engine::Event<const MsgStruct&> OnRevokeMessage;
  // The server's refusal, null when there is no connection; and the message, null when it is not
  // stored. A message that could not be taken back is there again.
  engine::Event<const pb::MsgDataResp*, const MsgStruct*> OnSendMessageError;
};

// What arrives of chats: messages of all, the player's own ones included, and refusals.
class ChatNotify : public engine::Tracked {
 public:
  ChatNotifyListener Listener;

  ChatNotify();
  // The other player or the group.
  static std::string GetSourceId(const MsgStruct& message, bool isSelfSend);
  // The player can send it again.
  void FailMessage(const std::string& clientMsgId, const pb::MsgDataResp* reply);

 private:
  void OnHandleChatSend(const pb::MsgDataResp& reply);
  void OnHandleNotifyMessages(const pb::MsgData& data);
  void RevokeMessage(const MsgStruct& revoke);
  bool UpdateLocalStorage(const pb::MsgData& data, MsgStruct& message);
  void UpdateConversation(const pb::MsgData& data, const MsgStruct& message, bool isSelfSend);

  net::Routes routes;
};

}  // namespace racer::social
