#pragma once

#include <optional>
#include <vector>

#include "social/chat/msg_struct.h"

namespace racer::social {

// A message as stored in the database. The chat history comes only from here, never from the
// server. RecvID is the conversation's source: the group or the other player, even in messages from
// that player.
struct LocalChatLog {
  static constexpr std::string_view PrimaryKey = "ClientMsgID";
  static constexpr std::string_view Indexed[] = {"RecvID,SendTime"};

  std::string ClientMsgID, SendID, RecvID, GroupID, ServerMsgID;
  std::int32_t SenderPlatformID = 0;
  std::string SenderNickname, SenderFaceURL;
  std::int32_t SessionType = 0, MsgFrom = 0, ContentType = 0;
  std::string Content;
  std::int32_t Seq = 0;
  std::int64_t SendTime = 0, CreateTime = 0;
  std::int32_t Status = 0;

  BOOST_DESCRIBE_CLASS(LocalChatLog, (),
                       (ClientMsgID, SendID, RecvID, GroupID, ServerMsgID, SenderPlatformID,
                        SenderNickname, SenderFaceURL, SessionType, MsgFrom, ContentType, Content,
                        Seq, SendTime, CreateTime, Status),
                       (), ())
};

struct LocalChatLogExt {
  static MsgStruct ToMsgStruct(const LocalChatLog& row);
};

// Accesses the messages in the player's database.
struct ChatDbUtil {
  static std::optional<LocalChatLog> GetLocalChatLog(const std::string& clientMsgId);
  static std::optional<LocalChatLog> GetCommonMessage(const std::string& clientMsgId) {
    return GetLocalChatLog(clientMsgId);
  }
  // Returns a status such as ChatConst::MsgStatusSending, or 0 if the message is not stored.
  static std::int32_t GetStatus(const std::string& clientMsgId);
  static void InsertOrUpdateMessage(const MsgStruct& message);
  static void InsertOrUpdateMessage(const LocalChatLog& row);
  static void UpdateLocalChatLog(const LocalChatLog& row);
  static void DeleteLocalChatLog(const std::string& clientMsgId);

  // Returns the last `count` messages of a conversation up to startTime, the oldest first. A count
  // of 0 means all messages, a time of 0 means no limit. Leaves out messages that were sent exactly
  // at startTime but stored after startMsgId.
  static std::vector<MsgStruct> GetMessageList(const std::string& sourceId,
                                               std::int32_t sessionType, int count,
                                               std::int64_t startTime,
                                               const std::string& startMsgId = {});
  // Returns the player's messages that the server has neither confirmed nor refused.
  static std::vector<LocalChatLog> GetSendingMessages();
  // Returns all messages of a conversation, with any status.
  static std::vector<LocalChatLog> GetStoredMessages(const std::string& sourceId,
                                                     std::int32_t sessionType);
  static void DeleteMessageList(const std::string& sourceId, std::int32_t sessionType);
};

struct ChatUtil {
  // Returns an empty string for unknown session types.
  static std::string GetConvIDBySessionType(const std::string& sourceId, std::int32_t sessionType);
  // Returns a new ID each time.
  static std::string GetClientMsgId(const std::string& sendId);
};

}  // namespace racer::social
