/*
 * Gives names to the numbers and strings by which the chat code tells apart message states,
 * session types, conversation IDs, message options and mentions. It holds no changing state, but
 * other code relies on some of the values and on their order, as noted below, so they can't be
 * renumbered freely.
 */
#pragma once

#include <array>
#include <cstdint>

namespace racer::social {

// Constants for chats.
struct ChatConst {
  // Values of a conversation's RecvMsgOpt.
  static constexpr std::int32_t ReceiveMessage = 0;
  static constexpr std::int32_t NotReceiveMessage = 1;
  static constexpr std::int32_t ReceiveNotNotifyMessage = 2;

  // Statuses start at 1, because ChatDbUtil::GetStatus returns 0 for a message that is not stored.
  static constexpr std::int32_t MsgStatusSending = 1;
  static constexpr std::int32_t MsgStatusSendSuccess = 2;
  // The highest status that ChatDbUtil::GetMessageList returns. It asks for Status <= 3, so
  // messages being sent, sent and failed are listed, while those with 4 to 6 are left out. A new
  // status above 3 would be hidden from that list as well.
  static constexpr std::int32_t MsgStatusSendFailed = 3;
  static constexpr std::int32_t MsgStatusHasDeleted = 4;
  static constexpr std::int32_t MsgStatusRevoked = 5;
  static constexpr std::int32_t MsgStatusFiltered = 6;

  // The kind of sender.
  static constexpr std::int32_t UserMsgType = 100;
  static constexpr std::int32_t SysMsgType = 200;

  // Prefixes of conversation IDs.
  static constexpr char Single[] = "single_";
  // ChatUtil::GetConvIDBySessionType uses this prefix for clans and teams too.
  static constexpr char Group[] = "group_";
  static constexpr char SuperGroup[] = "super_group_";
  static constexpr char Notification[] = "notification_";

  // Session types.
  static constexpr std::int32_t SingleChatType = 1;
  static constexpr std::int32_t GroupChatType = 2;
  static constexpr std::int32_t SuperGroupChatType = 3;
  static constexpr std::int32_t NotificationChatType = 4;
  static constexpr std::int32_t ClanChatType = 5;
  static constexpr std::int32_t TeamChatType = 6;
  // Keep this list and IsGroupChatType in step, as each names the types by itself. Super groups
  // are in neither: IsGroupChatType(3) is false, though 2, 5 and 6 give true.
  static constexpr std::array GroupChatTypes = {GroupChatType, ClanChatType, TeamChatType};
  static constexpr bool IsGroupChatType(std::int32_t sessionType) {
    return sessionType == GroupChatType || sessionType == ClanChatType ||
           sessionType == TeamChatType;
  }

  // Options of a received message. A missing option counts as on.
  static constexpr char History[] = "history";
  static constexpr char Persistent[] = "persistent";
  static constexpr char IsOfflinePush[] = "offlinePush";
  static constexpr char IsUnreadCount[] = "unreadCount";
  static constexpr char IsConversationUpdate[] = "conversationUpdate";
  static constexpr char IsSenderSync[] = "senderSync";
  static constexpr char IsNotPrivate[] = "notPrivate";
  static constexpr char IsSenderConversationUpdate[] = "senderConversationUpdate";
  static constexpr char IsSenderNotificationPush[] = "senderNotificationPush";

  // The field of a conversation that has changed.
  static constexpr std::int32_t FieldRecvMsgOpt = 1;
  static constexpr std::int32_t FieldIsPinned = 2;
  static constexpr std::int32_t FieldAttachedInfo = 3;
  static constexpr std::int32_t FieldIsPrivateChat = 4;
  static constexpr std::int32_t FieldGroupAtType = 5;
  static constexpr std::int32_t FieldIsNotInGroup = 6;
  static constexpr std::int32_t FieldEx = 7;
  static constexpr std::int32_t FieldUnread = 8;
};

// Who is mentioned in a conversation's unread messages.
struct AtConstant {
  static constexpr char AtAllName[] = "All";
  static constexpr std::int32_t AtNormal = 0;
  static constexpr std::int32_t AtMe = 1;
  static constexpr std::int32_t AtAll = 2;
  // Both kinds of mention at once. The value is also the sum of the two: AtMe + AtAll = 1 + 2 = 3.
  static constexpr std::int32_t AtAllAtMe = 3;
};

// What a player can do with a message.
enum class OperationType { Copy = 0, Quote = 1, Mention = 2, Revoke = 3, Delete = 4 };

}  // namespace racer::social
