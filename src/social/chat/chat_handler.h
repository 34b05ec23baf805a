#pragma once

#include "net/ws/pb.h"
#include "social/chat/local_conversation.h"
#include "social/chat/msg_struct.h"
#include "social/groups/local_group.h"

namespace racer::social {

// Stores the player's messages and sends them. A message counts as sent when the server's copy
// arrives. ChatNotify then notifies the screens.
class ChatHandler {
 public:
  // Sends nothing if the message is already stored and its status is not MsgStatusSending.
  void Send(const MsgStruct& message);
  // Sends a failed message again.
  void Resend(const MsgStruct& message);

  // Returns the messages up to startMsgId, the oldest first. If startMsgId is empty, returns the
  // latest messages.
  std::vector<MsgStruct> GetHistoryMessageList(const std::string& sourceId,
                                               std::int32_t sessionType, int count,
                                               const std::string& startMsgId);
  void DeleteHistoryMessageList(const std::string& sourceId, std::int32_t sessionType);
  LocalConversation GetOrCreateLocalConv(const std::string& sourceId, std::int32_t sessionType);

  // Returns an age in seconds as a text, such as "2 h 5 min ago".
  static std::string GetIntervalByStamp(std::int64_t seconds);

 private:
  static void Deliver(const MsgStruct& message, const std::vector<std::string>& mentioned);
};

struct ChatCardHandler {
  static ChatCardElem CreateBattleTeamChatCard(const LocalGroup& team);
  // Returns the team of an invitation, or nullopt if the card is something else or unreadable.
  static std::optional<pb::GroupInfo> ReadBattleTeam(const ChatCardElem& card);
};

// Creates and sends the player's messages. `sourceId` is the ID of the other player or of the
// group.
class ChatIntegration {
 public:
  explicit ChatIntegration(ChatHandler& chat) : chat(chat) {}

  // `message.Content` is the typed text. Mentions are in AtElem, a quote is in QuoteElem.
  void SendNormalMessage(MsgStruct message, const std::string& sourceId, std::int32_t sessionType);
  // Revokes a message for all readers.
  void SendRevokeMsg(const std::string& revokeMsgId, const std::string& sourceId,
                     std::int32_t sessionType);
  // Sends a card that invites the readers to the team. Returns the card's message ID.
  std::string SendShareBattleTeamMessage(const LocalGroup& team, const std::string& sourceId,
                                         std::int32_t sessionType);
  // Deletes the message on this device only.
  void DeleteMsg(const std::string& clientMsgId);
  MsgStruct CreateBasicMsgModel(std::int32_t contentType, const std::string& sourceId,
                                std::int32_t sessionType);

 private:
  ChatHandler& chat;
};

}  // namespace racer::social
