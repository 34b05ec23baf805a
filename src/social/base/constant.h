/*
 * Gives names to the numbers that tell chat messages and notifications apart, and to a few states
 * that go with them. The types fall into ranges: player messages from 101, private notices from
 * 200 and notifications between 1000 and 2000, with the group ones nested at 1500 to 1599. The
 * names ending in Begin and End mark the limits of a range. Plain integers are used instead of an
 * enum, so they compare with received numbers without a cast. The values are shared with the chat
 * service and must not be renumbered.
 */
#pragma once

#include <cstdint>

namespace racer::social {

// The types of chat messages and notifications, numbered as in the chat service. Some exist only in
// the client. Names may differ from those in pb::ChatMsgContentType.
struct Constant {
  // Messages from players.
  static constexpr std::int32_t Text = 101;
  static constexpr std::int32_t Picture = 102;
  static constexpr std::int32_t Voice = 103;
  static constexpr std::int32_t Video = 104;
  static constexpr std::int32_t File = 105;
  static constexpr std::int32_t AtText = 106;
  static constexpr std::int32_t Merger = 107;
  static constexpr std::int32_t Card = 108;
  static constexpr std::int32_t Location = 109;
  static constexpr std::int32_t Custom = 110;
  // Separate from AdvancedRevoke, 118, so code that handles one of the two does not cover the
  // other.
  static constexpr std::int32_t Revoke = 111;
  static constexpr std::int32_t HasReadReceipt = 112;
  static constexpr std::int32_t Typing = 113;
  static constexpr std::int32_t Quote = 114;
  static constexpr std::int32_t Face = 115;
  static constexpr std::int32_t GroupHasReadReceipt = 116;
  static constexpr std::int32_t AdvancedText = 117;
  static constexpr std::int32_t AdvancedRevoke = 118;

  // Notices in a private chat.
  static constexpr std::int32_t SingleTipBegin = 200;
  static constexpr std::int32_t AcceptFriendApplicationTip = 201;
  static constexpr std::int32_t AddFriendTip = 202;
  static constexpr std::int32_t RefuseFriendApplicationTip = 203;
  static constexpr std::int32_t SetSelfInfoTip = 204;

  // These limits enclose the friend, conversation and group notifications below. A value such as
  // 1508 lies in this range and in the group range, so code that tells them apart must test the
  // narrower one first.
  static constexpr std::int32_t NotifyBegin = 1000;
  static constexpr std::int32_t NotifyEnd = 2000;

  static constexpr std::int32_t FriendApplicationApprovedNotification = 1201;
  static constexpr std::int32_t FriendApplicationRejectedNotification = 1202;
  static constexpr std::int32_t FriendApplicationNotification = 1203;
  static constexpr std::int32_t FriendAddedNotification = 1204;
  static constexpr std::int32_t FriendDeletedNotification = 1205;
  static constexpr std::int32_t FriendRemarkSetNotification = 1206;
  static constexpr std::int32_t BlackAddedNotification = 1207;
  static constexpr std::int32_t BlackDeletedNotification = 1208;
  static constexpr std::int32_t FriendInfoUpdatedNotification = 1209;
  static constexpr std::int32_t UserOnlineStatusNotification = 1210;
  static constexpr std::int32_t UserWatchlistAddNotification = 1211;
  static constexpr std::int32_t UserWatchlistDelNotification = 1212;
  // The numbering skips 1213, so the friend values are not a gapless sequence to count through.
  static constexpr std::int32_t MultiFriendAddedTips = 1214;
  static constexpr std::int32_t MultiFriendApplicationResultTips = 1215;
  static constexpr std::int32_t DeletedByFriendNotification = 1216;

  static constexpr std::int32_t ConversationChangeNotification = 1300;
  // Lies above the group range, although it is listed before it: 1702 is greater than
  // GroupNotificationEnd, 1599, but still below NotifyEnd.
  static constexpr std::int32_t ConversationUnreadNotification = 1702;

  // A limit, not a notification: the first group type is 1501.
  static constexpr std::int32_t GroupNotificationBegin = 1500;
  static constexpr std::int32_t GroupCreatedNotification = 1501;
  static constexpr std::int32_t GroupInfoSetNotification = 1502;
  static constexpr std::int32_t JoinGroupApplicationNotification = 1503;
  static constexpr std::int32_t MemberQuitNotification = 1504;
  static constexpr std::int32_t GroupApplicationAcceptedNotification = 1505;
  static constexpr std::int32_t GroupApplicationRejectedNotification = 1506;
  static constexpr std::int32_t GroupOwnerTransferredNotification = 1507;
  static constexpr std::int32_t MemberKickedNotification = 1508;
  static constexpr std::int32_t MemberAddedNotification = 1509;
  static constexpr std::int32_t MemberEnterNotification = 1510;
  static constexpr std::int32_t GroupDismissedNotification = 1511;
  static constexpr std::int32_t GroupMemberMutedNotification = 1512;
  static constexpr std::int32_t GroupMemberCancelMutedNotification = 1513;
  static constexpr std::int32_t GroupMutedNotification = 1514;
  static constexpr std::int32_t GroupCancelMutedNotification = 1515;
  static constexpr std::int32_t GroupMemberInfoSetNotification = 1516;
  static constexpr std::int32_t GroupMemberSetToAdminNotification = 1517;
  static constexpr std::int32_t GroupMemberSetToOrdinaryUserNotification = 1518;
  static constexpr std::int32_t GroupBeInvitedNotification = 1519;
  static constexpr std::int32_t GroupInviteRespNotification = 1520;
  static constexpr std::int32_t GroupMuteSwitchNotification = 1521;
  static constexpr std::int32_t GroupInviteSwitchNotification = 1522;
  static constexpr std::int32_t GroupRecommendSwitchNotification = 1523;
  static constexpr std::int32_t GroupRoleAdded = 1524;
  static constexpr std::int32_t GroupRoleUpdated = 1525;
  static constexpr std::int32_t GroupAllApplicationAcceptedNotification = 1526;
  static constexpr std::int32_t GroupAllApplicationRejectedNotification = 1527;
  // The list stops at 1527, so 1528 to 1598 also count as group notifications in a range check,
  // although they have no name here.
  static constexpr std::int32_t GroupNotificationEnd = 1599;

  // The state of an application to become a friend or a member.
  static constexpr std::int32_t AcceptApplication = 1;
  // Zero means that no decision has been made, so a state left at zero does not read as a
  // rejection. Test for the exact value, because -1 is also true as a condition.
  static constexpr std::int32_t UnhandledApplication = 0;
  static constexpr std::int32_t RejectApplication = -1;

  // These share the numbers 0 and 1 with the application states above, so a value has meaning only
  // together with the field it came from.
  static constexpr std::int32_t SwitchOff = 0;
  static constexpr std::int32_t SwitchOn = 1;
};

}  // namespace racer::social
