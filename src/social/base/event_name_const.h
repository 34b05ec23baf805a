#pragma once

#include <string_view>

namespace racer::social {

// The events of the chat service: friends, groups, chats, conversations. An answer arrives as a
// push under its request's name.
struct EventNameConst {
  static constexpr std::string_view TopicConvSync = "topic.conversation.sync";
  static constexpr std::string_view ConvNotification = "conversation.notification";
  static constexpr std::string_view ConversationFieldUpdate = "conv.field.update";
  static constexpr std::string_view ConversationDelete = "conv.delete";

  static constexpr std::string_view ChatSend = "chat.send";
  static constexpr std::string_view ImMsgReceive = "im.msg.receive";
  static constexpr std::string_view ChatTranslate = "chat.translate";

  static constexpr std::string_view TopicFriendSync = "topic.friend.sync";
  static constexpr std::string_view FriendNotification = "friend.notification";
  static constexpr std::string_view FriendList = "friend.list";
  static constexpr std::string_view FriendApplyList = "friend.apply.list";
  static constexpr std::string_view FriendAdd = "friend.add";
  static constexpr std::string_view FriendDelete = "friend.delete";
  static constexpr std::string_view FriendResponse = "friend.response";
  static constexpr std::string_view FriendResponseAll = "friend.response.all";

  static constexpr std::string_view TopicGroupSync = "topic.group.sync";
  static constexpr std::string_view GroupNotification = "group.notification";
  static constexpr std::string_view GroupCreate = "group.create";
  static constexpr std::string_view GroupJoin = "group.join";
  static constexpr std::string_view GroupQuit = "group.quit";
  static constexpr std::string_view GroupTransfer = "group.transfer";
  static constexpr std::string_view GroupAdminApplicationList = "group.application.list";
  static constexpr std::string_view GroupApplicationResponse = "group.application.response";
  static constexpr std::string_view GroupAllApplicationResponse = "group.allapplication.response";
  static constexpr std::string_view GroupJoinedList = "group.joined.list";
  static constexpr std::string_view GroupAllMemberList = "group.all.member.list";
  static constexpr std::string_view GroupAddUser = "group.add.users";
  static constexpr std::string_view GroupKickUser = "group.kick.user";
  static constexpr std::string_view GroupInfo = "group.info";
  static constexpr std::string_view GroupInfoSet = "group.set.info";
  static constexpr std::string_view GroupMemberInfoSet = "group.member.info.set";
  static constexpr std::string_view GroupInviteUser = "group.invite.users";
  static constexpr std::string_view GroupInviteResp = "group.invite.response";
  static constexpr std::string_view GroupMuteSwitch = "group.mute.switch";
  static constexpr std::string_view GroupInviteSwitch = "group.invite.switch";
  static constexpr std::string_view GroupRecommendSwitch = "group.recommend.switch";
  static constexpr std::string_view GroupRoleAdd = "group.role.add";
  static constexpr std::string_view GroupRoleUpdate = "group.role.update";
  static constexpr std::string_view GroupSearch = "group.search";
  static constexpr std::string_view GroupTeamRecommend = "group.recommend.bt";
  static constexpr std::string_view GroupClanRecommend = "group.recommend.clan";
};

}  // namespace racer::social
