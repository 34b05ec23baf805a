#pragma once

#include <optional>
#include <vector>

#include "social/chat/msg_struct.h"

namespace racer::social {

// A message as it is kept. Histories are read from here only, never from the server. RecvID is
// always the conversation's source: the other player, whoever of the two wrote, or the group.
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

// The messages in the player's database.
struct ChatDbUtil {
  static std::optional<LocalChatLog> GetLocalChatLog(const std::string& clientMsgId);
  static std::optional<LocalChatLog> GetCommonMessage(const std::string& clientMsgId) {
    return GetLocalChatLog(clientMsgId);
  }
  // ChatConst::MsgStatusSending and its like; 0 for a message that is not stored.
  static std::int32_t GetStatus(const std::string& clientMsgId);
  static void InsertOrUpdateMessage(const MsgStruct& message);
  static void InsertOrUpdateMessage(const LocalChatLog& row);
  static void UpdateLocalChatLog(const LocalChatLog& row);
  static void DeleteLocalChatLog(const std::string& clientMsgId);

  // The newest messages of a conversation up to that time, the oldest first. A count of 0 gives
  // all, a time of 0 has no end. Of those of the very same time none that came after startMsgId.
  static std::vector<MsgStruct> GetMessageList(const std::string& sourceId,
                                               std::int32_t sessionType, int count,
                                               std::int64_t startTime,
                                               const std::string& startMsgId = {});
  // The player's own ones of which nothing has been heard.
  static std::vector<LocalChatLog> GetSendingMessages();
  // All of a conversation, as they are stored.
  static std::vector<LocalChatLog> GetStoredMessages(const std::string& sourceId,
                                                     std::int32_t sessionType);
  static void DeleteMessageList(const std::string& sourceId, std::int32_t sessionType);
};

struct ChatUtil {
  // Empty for session types that don't exist.
  static std::string GetConvIDBySessionType(const std::string& sourceId, std::int32_t sessionType);
  // A new one each time.
  static std::string GetClientMsgId(const std::string& sendId);
};

}  // namespace racer::social
