#pragma once

#include "net/ws/pb.h"
#include "social/chat/local_conversation.h"
#include "social/chat/msg_struct.h"
#include "social/groups/local_group.h"

namespace racer::social {

// Keeps the player's messages and sends them. A message counts as sent when the server's copy of it
// arrives; ChatNotify tells the screens then.
class ChatHandler {
 public:
  // One that is stored already goes out only while it waits to be sent.
  void Send(const MsgStruct& message);
  // One that has failed.
  void Resend(const MsgStruct& message);

  // The messages up to that one, the oldest first; without a start the newest.
  std::vector<MsgStruct> GetHistoryMessageList(const std::string& sourceId,
                                               std::int32_t sessionType, int count,
                                               const std::string& startMsgId);
  void DeleteHistoryMessageList(const std::string& sourceId, std::int32_t sessionType);
  LocalConversation GetOrCreateLocalConv(const std::string& sourceId, std::int32_t sessionType);

  // How long ago something was: "2 h 5 min ago".
  static std::string GetIntervalByStamp(std::int64_t seconds);

 private:
  static void Deliver(const MsgStruct& message, const std::vector<std::string>& mentioned);
};

struct ChatCardHandler {
  static ChatCardElem CreateBattleTeamChatCard(const LocalGroup& team);
  // The team of such a card; nothing when a peer sent something else.
  static std::optional<pb::GroupInfo> ReadBattleTeam(const ChatCardElem& card);
};

// Makes messages of what the player writes. The source is the other player or the group.
class ChatIntegration {
 public:
  explicit ChatIntegration(ChatHandler& chat) : chat(chat) {}

  // The content is what was typed. A mention has an AtElem, an answer a QuoteElem.
  void SendNormalMessage(MsgStruct message, const std::string& sourceId, std::int32_t sessionType);
  // Takes a message back.
  void SendRevokeMsg(const std::string& revokeMsgId, const std::string& sourceId,
                     std::int32_t sessionType);
  // Invites the readers into the team. The card's message id.
  std::string SendShareBattleTeamMessage(const LocalGroup& team, const std::string& sourceId,
                                         std::int32_t sessionType);
  // Here only; others keep it.
  void DeleteMsg(const std::string& clientMsgId);
  MsgStruct CreateBasicMsgModel(std::int32_t contentType, const std::string& sourceId,
                                std::int32_t sessionType);

 private:
  ChatHandler& chat;
};

}  // namespace racer::social
