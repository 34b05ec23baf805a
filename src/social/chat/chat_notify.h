#pragma once

#include "core/events/launch_events.h"
#include "engine/task/task.h"
#include "net/push/routes.h"
#include "net/push/sent_requests.h"
#include "social/chat/msg_struct.h"

namespace racer::social {

struct ChatNotifyListener {
  engine::Event<const MsgStruct&> OnRecvNewMessage;  // stored, and counted in its conversation
  // Its Content is the id of the message that was taken back.
  engine::Event<const MsgStruct&> OnRevokeMessage;
  // The server's refusal, null when it has not answered; and the message, null when it is not
  // stored. A message that could not be taken back is there again.
  engine::Event<const pb::MsgDataResp*, const MsgStruct*> OnSendMessageError;
};

// What arrives of chats: messages of all, the player's own ones included, and refusals. One that
// the server has not answered when the connection is lost, or after some seconds, counts as failed
// until its copy arrives after all.
class ChatNotify : public engine::Tracked {
 public:
  ChatNotifyListener Listener;

  ChatNotify();
  // The other player or the group.
  static std::string GetSourceId(const MsgStruct& message);
  // It has just gone out.
  void AwaitAnswer(const pb::MsgData& message);
  // The player can send it again.
  void FailMessage(const std::string& clientMsgId, const pb::MsgDataResp* reply);

 private:
  struct Unanswered {
    pb::MsgData message;
    net::SentRequests::Ticket sent;
    bool isTaken;  // the server may yet send the player his copy
    engine::TaskId timeout;
  };
  std::vector<Unanswered>::iterator FindUnanswered(const std::string& clientMsgId);
  void Await(pb::MsgData message, net::SentRequests::Ticket sent, bool isTaken);
  void OnHandleChatSend(const pb::MsgDataResp& reply, std::int32_t errCode);
  void OnSent(const net::SentRequest& request);
  void OnStateTold(const core::EventStateTold&);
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
