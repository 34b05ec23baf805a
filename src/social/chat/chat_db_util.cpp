/*
 * Reads and writes chat messages in the local database, one row per ClientMsgID, and builds the
 * IDs of messages and conversations. A conversation is found by its source and session type
 * together. Rows become MsgStructs on the way out through LocalChatLogExt::ToMsgStruct. Both ways
 * of deleting also save the socket client's record of arrived messages.
 */
#include "social/chat/chat_db_util.h"

#include <algorithm>
#include <limits>

#include "engine/data/encoding.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "net/copy/transfer.h"
#include "net/db/db.h"
#include "net/ws/ws_client.h"
#include "social/chat/chat_const.h"

namespace racer::social {

using net::DB;

namespace {

net::DbQuery<LocalChatLog> OfConversation(const std::string& sourceId, std::int32_t sessionType) {
  return DB::Query<LocalChatLog>().Where("RecvID = ? and SessionType = ?", sourceId, sessionType);
}

}  // namespace

MsgStruct LocalChatLogExt::ToMsgStruct(const LocalChatLog& row) {
  auto message = net::Transfer::Adapt<MsgStruct>(row);
  // A row has no columns for parsed elements such as quotes and cards, so a plain copy of its
  // fields would lack them.
  message.ReadElement();
  return message;
}

std::optional<LocalChatLog> ChatDbUtil::GetLocalChatLog(const std::string& clientMsgId) {
  return DB::Get<LocalChatLog>(clientMsgId);
}

std::int32_t ChatDbUtil::GetStatus(const std::string& clientMsgId) {
  const auto message = GetLocalChatLog(clientMsgId);
  return message ? message->Status : 0;
}

void ChatDbUtil::InsertOrUpdateMessage(const MsgStruct& message) {
  InsertOrUpdateMessage(net::Transfer::Adapt<LocalChatLog>(message));
}
// In SQLite, replacing a row deletes it and inserts it anew, so its rowid can change.
// GetMessageList orders messages with the same SendTime by rowid, so such a message may move
// behind the others.
void ChatDbUtil::InsertOrUpdateMessage(const LocalChatLog& row) { DB::InsertOrReplace(row); }
void ChatDbUtil::UpdateLocalChatLog(const LocalChatLog& row) { DB::UpdateItem(row); }
// Saves at once which messages have arrived. After a crash, the server resends everything since the
// last save, which would bring the deleted message back.
void ChatDbUtil::DeleteLocalChatLog(const std::string& clientMsgId) {
  DB::DeletePrimaryKey<LocalChatLog>(clientMsgId);
  net::WsClient::Instance().ReliableMsgSave();
}

std::vector<MsgStruct> ChatDbUtil::GetMessageList(const std::string& sourceId,
                                                  std::int32_t sessionType, int count,
                                                  std::int64_t startTime,
                                                  const std::string& startMsgId) {
  // With the largest possible time, the time conditions below let each row pass.
  if (startTime <= 0) startTime = std::numeric_limits<std::int64_t>::max();
  // Sorted from the newest, so that Take keeps the last messages; a limit of -1 means none. At
  // exactly startTime, rowid decides: if the start message has rowid 7, rows 6 and 7 pass and row
  // 8 doesn't. If the start message isn't stored, ifnull compares rowid with itself and they all
  // pass. The start message itself is part of the result, so callers that already show it must
  // drop it.
  const std::vector<LocalChatLog> newestFirst =
      DB::Query<LocalChatLog>()
          .Where("RecvID = ? and SendTime <= ? and SessionType = ? and Status <= ?", sourceId,
                 startTime, sessionType, ChatConst::MsgStatusSendFailed)
          .Where(
              "SendTime < ? or rowid <= ifnull("
              "(select rowid from LocalChatLog where ClientMsgID = ?), rowid)",
              startTime, startMsgId)
          .OrderBy("SendTime desc, rowid desc")
          .Take(count > 0 ? count : -1)
          .ToList();
  // Reversed to put the oldest first: of the times 10, 20, 30 and 40 with a count of 2, the query
  // gives 40, 30 and the caller gets 30, 40.
  std::vector<MsgStruct> messages(newestFirst.size());
  std::transform(newestFirst.rbegin(), newestFirst.rend(), messages.begin(),
                 &LocalChatLogExt::ToMsgStruct);
  return messages;
}

std::vector<LocalChatLog> ChatDbUtil::GetSendingMessages() {
  return DB::Query<LocalChatLog>().Where("Status = ?", ChatConst::MsgStatusSending).ToList();
}

std::vector<LocalChatLog> ChatDbUtil::GetStoredMessages(const std::string& sourceId,
                                                        std::int32_t sessionType) {
  return OfConversation(sourceId, sessionType).ToList();
}

void ChatDbUtil::DeleteMessageList(const std::string& sourceId, std::int32_t sessionType) {
  OfConversation(sourceId, sessionType).Delete();
  // Must follow the deletion, for the same reason as in DeleteLocalChatLog.
  net::WsClient::Instance().ReliableMsgSave();
}

std::string ChatUtil::GetConvIDBySessionType(const std::string& sourceId,
                                             std::int32_t sessionType) {
  switch (sessionType) {
    case ChatConst::SingleChatType:
      return ChatConst::Single + sourceId;
    case ChatConst::GroupChatType:
    case ChatConst::ClanChatType:
    case ChatConst::TeamChatType:
      // Group, clan and team "42" all get "group_42", so the session type can't be told from the
      // ID.
      return ChatConst::Group + sourceId;
    case ChatConst::SuperGroupChatType:
      return ChatConst::SuperGroup + sourceId;
    case ChatConst::NotificationChatType:
      return ChatConst::Notification + sourceId;
    default:
      return "";
  }
}

std::string ChatUtil::GetClientMsgId(const std::string& sendId) {
  // Tells apart messages that the same sender creates within one millisecond.
  const int chance = engine::Random::Shared().Range(0, std::numeric_limits<int>::max());
  return engine::GetMd5(fmt::format("{}{}{}", engine::Time::UtcMilliseconds(), sendId, chance));
}

}  // namespace racer::social
