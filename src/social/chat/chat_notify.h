#pragma once

#include "core/events/launch_events.h"
#include "engine/task/task.h"
#include "net/push/routes.h"
#include "net/push/sent_requests.h"
#include "social/chat/msg_struct.h"

namespace racer::social {

struct ChatNotifyListener {
  engine::Event<const MsgStruct&> OnRecvNewMessage;  // raised after the message was stored
  // Content is the ID of the revoked message.
  engine::Event<const MsgStruct&> OnRevokeMessage;
  // The first argument is the server's refusal, or null if the server has not answered. The second
  // argument is the message, or null if it is not stored. If the message is a Revoke, the message
  // that it should have revoked must be shown again.
  engine::Event<const pb::MsgDataResp*, const MsgStruct*> OnSendMessageError;
};

// Receives chat messages, the server's copies of the player's own messages, and refusals. A message
// fails if the connection drops or some seconds pass before the server answers. It counts as sent
// after all if its copy arrives later.
class ChatNotify : public engine::Tracked {
 public:
  ChatNotifyListener Listener;

  ChatNotify();
  // Returns the ID of the other player or of the group.
  static std::string GetSourceId(const MsgStruct& message);
  // Call it right after sending the message.
  void AwaitAnswer(const pb::MsgData& message);
  // Marks the message as failed. The player can then resend it.
  void FailMessage(const std::string& clientMsgId, const pb::MsgDataResp* reply);

 private:
  struct Unanswered {
    pb::MsgData message;
    net::SentRequests::Ticket sent;
    bool isAccepted;  // accepted by the server; its copy has not arrived yet
    engine::TaskId timeout;
  };
  std::vector<Unanswered>::iterator FindUnanswered(const std::string& clientMsgId);
  void Await(pb::MsgData message, net::SentRequests::Ticket sent, bool isAccepted);
  void OnHandleChatSend(const pb::MsgDataResp& reply, std::int32_t errCode);
  void OnSent(const net::SentRequest& request);
  void OnStateReceived(const core::EventStateReceived&);
  void GiveUp(const std::string& clientMsgId);
  void EndWaiting(const std::string& clientMsgId);
  void OnHandleNotifyMessages(const pb::MsgData& data);
  void RevokeMessage(const MsgStruct& revoke);
  bool UpdateLocalStorage(const pb::MsgData& data, MsgStruct& message, bool isNew);
  void UpdateConversation(const pb::MsgData& data, const MsgStruct& message, bool isNew);

  std::vector<Unanswered> unanswered;  // the oldest first
  net::Routes routes;
};

}  // namespace racer::social
