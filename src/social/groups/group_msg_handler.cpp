/*
 * Brings the stored groups in line with what the server sends and tells the listeners in `Mgr`.
 * Complete lists are compared with the tables by WSUtils::FindChanges, while a notification
 * changes only the records it names. Where a record is stored, that happens before its event is
 * raised, so a listener that reads GroupDB finds the new state. If a notification does not tell
 * enough, the handler requests a full list through `Mgr`, and the reply arrives by the routes set
 * in AddListener.
 */
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "engine/data/localisation.h"
#include "engine/task/waits.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_helper.h"
#include "social/base/ws_utils.h"
#include "social/groups/group.h"
#include "social/groups/group_convert.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"
#include "ui/home/home_ui.h"

namespace racer::social {

using engine::Bind;
using net::DB;
using net::LoginHelper;
using Events = EventNameConst;

namespace {

template <class Messages>
auto ServerListToLocal(const Messages& messages) {
  // The call inside decltype is never run. It only finds the record type of the matching overload,
  // so an empty list does no harm.
  std::vector<decltype(GroupConvert::ServerDataToLocal(messages.Get(0)))> records;
  records.reserve(messages.size());
  for (const auto& message : messages) {
    records.push_back(GroupConvert::ServerDataToLocal(message));
  }
  return records;
}

// The record and argument types are deduced separately, so an event may take any type to which the
// record converts. An empty list raises nothing.
template <class Record, class Argument>
void RaiseAll(const engine::Event<const Argument&>& event, const std::vector<Record>& records) {
  for (const Record& record : records) event(record);
}

constexpr std::string_view LongArrow = "=======>";

void LogReceived(std::string_view handler, const google::protobuf::Message& message) {
  SocialHelper::Log(handler, message, LongArrow);
}
template <class Content>
Content ReadDetail(const pb::TipsComm& tips, std::string_view handler) {
  return ReadTips<Content>(tips, handler, LongArrow);
}

// Waits until the player is in the home, because the push may arrive earlier.
engine::Task<> ShowRemovedFromGroup(engine::Ref<Group> groups) {
  // Also stops waiting when the Group is gone, and the check below then shows no dialog.
  co_await engine::Until([groups] { return !groups || ui::HomeUI::InsHome(); });
  if (groups) core::TipsDialog::ShowDialog(engine::Localise("tip_group_left"));
}

}  // namespace

void GroupMsgHandler::AddListener() {
  routes.On(Events::TopicGroupSync, Bind<&GroupMsgHandler::OnHandleTopicSync>(this));
  routes.On(Events::GroupNotification, Bind<&GroupMsgHandler::OnHandleNotifyMessages>(this));
  routes.On(Events::GroupAdminApplicationList, Bind<&GroupMsgHandler::OnRecvApplicationList>(this));
  routes.On(Events::GroupJoinedList, Bind<&GroupMsgHandler::OnGroupJoinedList>(this));
  routes.On(Events::GroupAllMemberList, Bind<&GroupMsgHandler::OnGroupAllMemberList>(this));
  routes.On(Events::GroupInfo, Bind<&GroupMsgHandler::GetGroupInfoResp>(this));
  routes.On(Events::GroupTeamRecommend, Bind<&GroupMsgHandler::OnTeamRecommendResp>(this));
  routes.On(Events::GroupClanRecommend, Bind<&GroupMsgHandler::OnClanRecommendResp>(this));
  routes.On(Events::GroupSearch, Bind<&GroupMsgHandler::OnGroupSearchResp>(this));
  // Subscribes to the bus and not to a route, because OnAnswered needs only the name of the
  // answered event and not the content of the answer.
  core::Bus().Subscribe(Bind<&GroupMsgHandler::OnAnswered>(this));
}

// Deletes stored records that the server no longer lists, because its lists are complete. Refusals
// are ignored, because their lists are empty.
void GroupMsgHandler::OnHandleTopicSync(const pb::SyncGroupResp& sync) {
  LogReceived("OnHandleSync", sync);
  // Lives until the end of the handler, so it spans the writes for groups, members and
  // applications. The listeners called on the way run within it too.
  const net::DbBatch storedTogether;
  List<pb::GroupInfo> groups;
  // Collects all groups before the comparison, because OnSyncGroupInfoList deletes each joined
  // group that is missing from its list. If it were called for one group at a time, each call
  // would delete the others.
  for (const pb::GroupListInfo& group : sync.grouplist()) *groups.Add() = group.groupinfo();
  OnSyncGroupInfoList(groups);
  for (const pb::GroupListInfo& group : sync.grouplist()) {
    OnSyncGroupMemberByGroupID(group.groupinfo().groupid(), group.memberlist());
  }
  ReplaceApplications(sync.groupmanagerequestlist());
}

void GroupMsgHandler::OnGroupJoinedList(const pb::GetJoinedGroupListResp& list,
                                        std::int32_t errCode) {
  LogReceived("OnGroupJoinedList", list);
  if (net::IsRefusal(errCode)) return;
  OnSyncGroupInfoList(list.grouplist());
  // The list of groups carries no members, so this requests them for a group that has none stored
  // yet, such as one just joined.
  RequestMembers(false);
}

void GroupMsgHandler::RequestMembers(bool isAnyChanged) {
  // Looks at no more than one group of each type. If the clan has 20 stored members and the team
  // has none, `false` requests only the team's members, and `true` requests both.
  for (const GroupType type : {GroupType::Clan, GroupType::Team}) {
    const auto group = GroupDB::GetJoinedGroupByType(type);
    if (!group) continue;
    const bool isNew = GroupDB::GetGroupMemberCount(group->GroupID) == 0;
    if (isNew || isAnyChanged) Mgr.SyncGroupMemberByGroupID(group->GroupID, group->GroupType);
  }
}

void GroupMsgHandler::OnGroupAllMemberList(const pb::GetGroupMemberListResp& list,
                                           std::int32_t errCode) {
  LogReceived("OnSyncGroupMemberByGroupID", list);
  if (!net::IsRefusal(errCode)) OnSyncGroupMemberByGroupID(list.groupid(), list.memberlist());
}

void GroupMsgHandler::OnRecvApplicationList(const pb::GetGroupApplicationListResp& list,
                                            std::int32_t errCode) {
  LogReceived("OnRecvApplicationList", list);
  if (!net::IsRefusal(errCode)) ReplaceApplications(list.grouprequestlist());
}

void GroupMsgHandler::OnSyncGroupInfoList(const List<pb::GroupInfo>& groups) {
  // If groups 1 and 2 are stored and the server lists 2 with a new name and 3, then 3 is added, 2
  // is changed and 1 is deleted.
  const auto [added, changed, deleted] = WSUtils::FindChanges(
      ServerListToLocal(groups), GroupDB::GetJoinedGroupList(), &LocalGroup::GroupID);
  // Stores the roles of each listed group, even if the group itself is unchanged, and does so
  // before the first event, so that a listener can already look them up.
  for (const pb::GroupInfo& group : groups) OnSyncGroupRole(group);
  DB::InsertOrReplaceAll(added);
  RaiseAll(Mgr.listener.OnJoinedGroupAdded, added);
  // Uses the full removal, so that the members and applications of the group go as well and the
  // listeners hear of it.
  for (const LocalGroup& group : deleted) DeleteJoinedGroupImmediately(group.GroupID);
  DB::InsertOrReplaceAll(changed);
  RaiseAll(Mgr.listener.OnGroupInfoChanged, changed);
}

void GroupMsgHandler::OnSyncGroupRole(const pb::GroupInfo& group) {
  DB::InsertOrReplaceAll(GroupConvert::ServerDataToLocal(group.groupid(), group.grouprole()));
}

void GroupMsgHandler::OnSyncGroupMemberByGroupID(const std::string& groupId,
                                                 const List<pb::GroupMemberFullInfo>& members) {
  if (groupId.empty()) return;
  // Comes first, because a listener that shows a member may read the user's details from UserDB.
  UserDB::UpdateUserInfos(members);
  // Compares by Id, which joins group and user. If A and B are stored and B and C arrive, C is
  // added and A is deleted. All writes are finished before the first event, so a listener that
  // counts the members at any of these events already gets 2.
  const auto [added, changed, deleted] =
      WSUtils::FindChanges(GroupConvert::ServerDataToLocal(groupId, members),
                           GroupDB::GetGroupMemberListByGroupID(groupId), &LocalGroupMember::Id);
  DB::InsertOrReplaceAll(added);
  DB::DeleteAll(deleted);
  DB::InsertOrReplaceAll(changed);
  RaiseAll(Mgr.listener.OnGroupMemberAdded, added);
  RaiseAll(Mgr.listener.OnGroupMemberDeleted, deleted);
  RaiseAll(Mgr.listener.OnGroupMemberChanged, changed);
}

void GroupMsgHandler::ReplaceApplications(const List<pb::GroupRequest>& requests) {
  // The application panel reads the users from UserDB when it refreshes, so they are updated
  // before the event. CheckRedGuildApplication follows, as it does after each change that this
  // class makes to the stored applications.
  UserDB::UpdateUserInfos(requests);
  GroupDB::ReplaceApplications(ServerListToLocal(requests));
  Mgr.listener.OnGroupApplicationsReplaced();
  Mgr.CheckRedGuildApplication();
}

void GroupMsgHandler::GetGroupInfoResp(const pb::GetGroupsInfoResp& answer, std::int32_t errCode) {
  LogReceived("GroupInfoResp", answer);
  const pb::GroupInfo& info = answer.groupinfo();
  // Raises the event even without a result, so that whoever asked learns that there is no group to
  // show. The handlers for recommendations and searches stay silent on a refusal.
  if (net::IsRefusal(errCode) || info.groupid().empty())
    return Mgr.listener.OnGroupInfoReq(std::nullopt, {});
  const auto members = GroupConvert::ServerDataToLocal(info.groupid(), answer.memberlist());
  UserDB::UpdateUserInfos(answer.memberlist());
  // Goes to the cache and not to the tables, because the player need not be in this group. In the
  // table of joined groups, it would be deleted by the next complete list that does not contain
  // it.
  GroupDB::SaveGroupInfoCache(info);
  GroupDB::SaveGroupMemberInfoCache(members);
  // Reads the group back from the cache, which holds it together with its roles. It is found,
  // because the ID was checked above.
  Mgr.listener.OnGroupInfoReq(GroupDB::LoadGroupInfoCache(info.groupid()), members);
}

void GroupMsgHandler::OnTeamRecommendResp(const pb::RecommendGroupsResp& answer,
                                          std::int32_t errCode) {
  LogReceived("OnTeamRecommendResp", answer);
  if (net::IsRefusal(errCode)) return;
  // Recommended groups are only handed to the listeners. They are not stored, since the tables
  // stand for groups that the player has joined.
  Mgr.listener.OnGroupTeamRecommendResp(ServerListToLocal(answer.groupinfolist()));
}

void GroupMsgHandler::OnClanRecommendResp(const pb::RecommendGroupsResp& answer,
                                          std::int32_t errCode) {
  LogReceived("OnClanRecommendResp", answer);
  if (net::IsRefusal(errCode)) return;
  Mgr.listener.OnGroupClanRecommendResp(ServerListToLocal(answer.groupinfolist()));
}

void GroupMsgHandler::OnGroupSearchResp(const pb::SearchGroupsResp& answer, std::int32_t errCode) {
  LogReceived("OnGroupSearchResp", answer);
  if (net::IsRefusal(errCode)) return;
  // Passes the type along, because searches for clans and teams share one event.
  Mgr.listener.OnGroupSearchResp(static_cast<GroupType>(answer.grouptype()),
                                 ServerListToLocal(answer.groupinfolist()));
}

// Requests groups and members after a change, because the server may accept the change without
// pushing it.
void GroupMsgHandler::OnAnswered(const net::EventPushAnswered& answer) {
  constexpr std::string_view Changes[] = {
      Events::GroupCreate,         Events::GroupJoin,       Events::GroupQuit,
      Events::GroupTransfer,       Events::GroupKickUser,   Events::GroupMemberInfoSet,
      Events::GroupInviteResp,     Events::GroupInfoSet,    Events::GroupRoleAdd,
      Events::GroupRoleUpdate,     Events::GroupMuteSwitch, Events::GroupInviteSwitch,
      Events::GroupRecommendSwitch};
  // The name alone decides. Answers to other events, such as a search, change no group or member
  // and end here.
  if (std::ranges::count(Changes, answer.EventName) == 0) return;
  Mgr.SyncGroupJoinedList();
  // The reply to the request above leads to RequestMembers(false), which skips a group with stored
  // members. After a kick, the clan still has members stored, so only this call loads them again.
  RequestMembers(true);
}

void GroupMsgHandler::OnHandleNotifyMessages(const pb::TipsComm& tips) {
  Mgr.asked.clear();  // if this answers a request, the player may repeat it at once
  // Each function returns true if it knows the type, which ends the chain. A type that none of
  // them knows has no further effect.
  OnGroupNotification(tips) || OnMemberNotification(tips) || OnApplicationNotification(tips);
}

bool GroupMsgHandler::OnGroupNotification(const pb::TipsComm& tips) {
  // Called only in the branches for switches, because the content of other notifications is of
  // another type.
  const auto readSwitch = [&] {
    return ReadDetail<pb::GroupSwitchTips>(tips, "OnGroupSwitchChange");
  };
  switch (tips.tipstype()) {
    case Constant::GroupCreatedNotification:
      OnCreatedNotification(ReadDetail<pb::GroupCreatedTips>(tips, "OnCreatedNotification"));
      return true;
    case Constant::GroupInfoSetNotification:
      OnInfoSetNotification(
          ReadDetail<pb::GroupInfoSetTips>(tips, "OnInfoSetNotification").group());
      return true;
    case Constant::GroupDismissedNotification:
      // Takes the same path as when the player quits or is kicked, so nothing of the group stays
      // in the tables.
      DeleteJoinedGroupImmediately(
          ReadDetail<pb::GroupDismissedTips>(tips, "OnDismissedNotification").group().groupid());
      return true;
    case Constant::GroupMuteSwitchNotification:
      // The pointer to the member tells OnGroupSwitchChange which field to write, so that the
      // three switches can share one handler.
      OnGroupSwitchChange(readSwitch(), &LocalGroup::MuteSwitch);
      return true;
    case Constant::GroupInviteSwitchNotification:
      OnGroupSwitchChange(readSwitch(), &LocalGroup::InviteSwitch);
      return true;
    case Constant::GroupRecommendSwitchNotification:
      OnGroupSwitchChange(readSwitch(), &LocalGroup::RecommendSwitch);
      return true;
    case Constant::GroupRoleAdded: {
      const auto added = ReadDetail<pb::GroupRoleAddedTips>(tips, "OnGroupRoleAdded");
      const auto role = GroupConvert::ServerDataToLocal(added.groupid(), added.roleinfo());
      GroupDB::InsertOrReplace(role);
      Mgr.listener.OnGroupRoleAdded(role);
      return true;
    }
    case Constant::GroupRoleUpdated: {
      const auto updated = ReadDetail<pb::GroupRoleUpdateTips>(tips, "OnGroupRoleUpdated");
      const auto role = GroupConvert::ServerDataToLocal(updated.groupid(), updated.roleinfo());
      GroupDB::InsertOrReplace(role);
      Mgr.listener.OnGroupRoleUpdate(role);
      return true;
    }
    default:
      return false;
  }
}

bool GroupMsgHandler::OnMemberNotification(const pb::TipsComm& tips) {
  switch (tips.tipstype()) {
    case Constant::MemberQuitNotification: {
      const auto quit = ReadDetail<pb::MemberQuitTips>(tips, "OnMemberQuitNotification");
      // The same notification reports the player and other members. If the player has quit, the
      // whole group goes. Otherwise one row goes, and the count is then taken from the rows that
      // are left.
      if (LoginHelper::IsSelf(quit.userid())) {
        DeleteJoinedGroupImmediately(quit.groupid());
      } else {
        DeleteMemberImmediately(quit.groupid(), quit.userid());
        UpdateMemberCount(quit.groupid());
      }
      return true;
    }
    case Constant::GroupOwnerTransferredNotification:
      OnOwnerTransferred(ReadDetail<pb::GroupOwnerTransferredTips>(tips, "OnOwnerTransferred"));
      return true;
    case Constant::MemberKickedNotification:
      OnMembersKicked(ReadDetail<pb::MemberKickedTips>(tips, "OnMemberKickedNotification"));
      return true;
    case Constant::MemberAddedNotification: {
      const auto added = ReadDetail<pb::MemberAddedTips>(tips, "OnMemberAddedNotification");
      OnMembersEntered(added.groupid(), added.grouptype(), added.inviteduserlist());
      return true;
    }
    case Constant::MemberEnterNotification: {
      const auto entered = ReadDetail<pb::MemberEnterTips>(tips, "OnMemberEnterNotification");
      // Puts the single entrant into a list, so that members who enter and members who are added
      // share OnMembersEntered.
      List<pb::GroupMemberFullInfo> entrants;
      *entrants.Add() = entered.entrantuser();
      OnMembersEntered(entered.groupid(), entered.grouptype(), entrants);
      return true;
    }
    case Constant::GroupMemberInfoSetNotification:
    case Constant::GroupMemberSetToAdminNotification:
    case Constant::GroupMemberSetToOrdinaryUserNotification: {
      // The three types carry the same content, the full record of the changed member. The new
      // role is part of it, so a promotion and a demotion need no code of their own.
      const auto set = ReadDetail<pb::GroupMemberInfoSetTips>(tips, "OnMemberInfoSetNotification");
      UserDB::UpdateUserInfo(set.changeduser());
      UpdateMemberImmediately(GroupConvert::ServerDataToLocal(set.groupid(), set.changeduser()));
      return true;
    }
    default:
      return false;
  }
}

bool GroupMsgHandler::OnApplicationNotification(const pb::TipsComm& tips) {
  switch (tips.tipstype()) {
    case Constant::JoinGroupApplicationNotification:
      OnJoinApplication(
          ReadDetail<pb::JoinGroupApplicationTips>(tips, "OnJoinApplication").grouprequest());
      return true;
    case Constant::GroupApplicationAcceptedNotification:
    case Constant::GroupApplicationRejectedNotification:
      // One handler serves both types, because the request itself carries the result.
      OnApplicationHandleResult(
          ReadDetail<pb::GroupApplicationRespTips>(tips, "OnApplicationHandleResult")
              .grouprequest());
      return true;
    case Constant::GroupAllApplicationAcceptedNotification:
    case Constant::GroupAllApplicationRejectedNotification: {
      const auto all =
          ReadDetail<pb::GroupAllApplicationRespTips>(tips, "OnAllApplicationHandleResult");
      // Treats each application as if it had been answered alone, with its own record and its own
      // event. The first one stored as answered can already satisfy the panel's wait for an answer
      // to all.
      for (const pb::GroupRequest& request : all.grouprequests()) {
        OnApplicationHandleResult(request);
      }
      return true;
    }
    case Constant::GroupBeInvitedNotification:
      OnBeInvited(ReadDetail<pb::BeInvitedToGroupTips>(tips, "OnBeInvitedNotification"));
      return true;
    case Constant::GroupInviteRespNotification:
      OnInviteAnswered(ReadDetail<pb::MemberBeInvitedToGroupTips>(tips, "OnInviteAnswered"));
      return true;
    default:
      return false;
  }
}

void GroupMsgHandler::OnCreatedNotification(const pb::GroupCreatedTips& created) {
  const LocalGroup group = GroupConvert::ServerDataToLocal(created.group());
  if (group.GroupID.empty()) return;
  GroupDB::InsertOrReplace(group);
  OnSyncGroupRole(created.group());
  OnSyncGroupMemberByGroupID(group.GroupID, created.memberlist());
  // Comes last, so that a listener finds the roles and members of the new group. The events for
  // its members are therefore raised before this one.
  Mgr.listener.OnJoinedGroupAdded(group);
}

void GroupMsgHandler::OnInfoSetNotification(const pb::GroupInfo& info) {
  if (info.groupid().empty()) return;
  const LocalGroup group = GroupConvert::ServerDataToLocal(info);
  // Has to be read before the insert, after which the group would be found in any case.
  const bool isNew = !GroupDB::GetJoinedGroup(group.GroupID);
  GroupDB::InsertOrReplace(group);
  if (isNew) {
    Mgr.listener.OnJoinedGroupAdded(group);
    Mgr.SyncGroupJoinedList();  // requests the members; deletes the group if the player has left
  }
  // Raised for a new group too, right after it was announced as added, so a listener has to cope
  // with both events for one notification.
  Mgr.listener.OnGroupInfoChanged(group);
}

void GroupMsgHandler::OnOwnerTransferred(const pb::GroupOwnerTransferredTips& transferred) {
  // Passed to the listeners if the group is not stored. They then get a record in which only the
  // ID is set.
  LocalGroup unknown;
  unknown.GroupID = transferred.groupid();
  auto group = GroupDB::GetJoinedGroup(transferred.groupid());
  const std::string& newOwner = transferred.newgroupowner().userinfo().userid();
  if (newOwner.empty()) return;
  if (group) {
    group->OwnerUserID = newOwner;
    GroupDB::InsertOrReplace(*group);
  }
  List<pb::GroupMemberFullInfo> members;
  *members.Add() = transferred.opuser();
  *members.Add() = transferred.newgroupowner();
  // Both users may have a new role, so both are stored. The conversion leaves out a user without
  // an ID, and if `opuser` is empty, only the new owner is written.
  const auto changed = GroupConvert::ServerDataToLocal(transferred.groupid(), members);
  DB::InsertOrReplaceAll(changed);
  // As the owner, the player may now see applications that were not listed before.
  if (LoginHelper::IsSelf(newOwner)) Mgr.SyncGroupAdminApplicationList();
  Mgr.listener.OnGroupInfoChanged(group.value_or(unknown));
  RaiseAll(Mgr.listener.OnGroupMemberChanged, changed);
}

void GroupMsgHandler::OnMembersKicked(const pb::MemberKickedTips& kicked) {
  const auto& userIds = kicked.kickeduserlist();
  if (std::ranges::any_of(userIds, &LoginHelper::IsSelf)) {
    // Tells the player only if the group is still stored. After a login, the server repeats
    // notifications that the game may have handled already.
    if (GroupDB::GetJoinedGroup(kicked.groupid())) engine::StartTask(ShowRemovedFromGroup(&Mgr));
    // If the player is among those kicked, the other names no longer matter, because all members
    // of the group are deleted.
    return DeleteJoinedGroupImmediately(kicked.groupid());
  }
  for (const std::string& userId : userIds) DeleteMemberImmediately(kicked.groupid(), userId);
  // Runs once after the loop. If 3 of 20 stored members are kicked, the listeners get three member
  // events but only one change of the group, with a count of 17.
  UpdateMemberCount(kicked.groupid());
}

void GroupMsgHandler::OnMembersEntered(const std::string& groupId, std::int32_t groupType,
                                       const List<pb::GroupMemberFullInfo>& members) {
  UserDB::UpdateUserInfos(members);
  bool isAnyoneSelf = false;
  for (const LocalGroupMember& member : GroupConvert::ServerDataToLocal(groupId, members)) {
    // The conversion has already left out members without a user ID. The group ID can still be
    // empty if neither the member nor the notification names a group.
    if (member.GroupID.empty()) continue;
    isAnyoneSelf |= LoginHelper::IsSelf(member.UserID);
    GroupDB::InsertOrReplace(member);
    Mgr.listener.OnGroupMemberAdded(member);
  }
  // If only others have entered, the stored rows give the new count. If the player has entered,
  // the members who were there before may not be stored yet: in a clan of 20, counting might give
  // 1. The complete lists are requested in that case.
  if (!isAnyoneSelf) return UpdateMemberCount(groupId);
  Mgr.SyncGroupJoinedList();
  // Takes the type from the notification, because the group itself may not be stored yet.
  Mgr.SyncGroupMemberByGroupID(groupId, groupType);
}

void GroupMsgHandler::OnGroupSwitchChange(const pb::GroupSwitchTips& tips,
                                          std::int32_t LocalGroup::*field) {
  auto group = GroupDB::GetJoinedGroup(tips.groupid());
  // A switch of a group that is not stored is ignored, since there is no record to change.
  if (!group) return;
  (*group).*field = tips.switch_();
  GroupDB::InsertOrReplace(*group);
  Mgr.listener.OnGroupSwitchChanged(*group);
  // Follows the event for the switch, so that views which listen only for changes of the group,
  // such as the application panel, refresh as well.
  Mgr.listener.OnGroupInfoChanged(*group);
}

void GroupMsgHandler::OnJoinApplication(const pb::GroupRequest& request) {
  const std::string& applicant = request.userinfo().userid();
  // The player's own application is left out, because the table holds applications for the player
  // to answer.
  if (applicant.empty() || LoginHelper::IsSelf(applicant)) return;
  const LocalAdminGroupRequest record = GroupConvert::ServerDataToLocal(request);
  GroupDB::InsertOrReplace(record);
  UserDB::UpdateUserInfo(request);
  Mgr.listener.OnGroupApplicationAdded(record);
  Mgr.CheckRedGuildApplication();
}

void GroupMsgHandler::OnApplicationHandleResult(const pb::GroupRequest& request) {
  const LocalAdminGroupRequest record = GroupConvert::ServerDataToLocal(request);
  if (record.GroupID.empty() || record.UserID.empty()) return;
  // Keeps the application with its result and does not delete it. Once HandleResult is no longer
  // 0, IsApplicant returns false and the queries for unhandled applications leave it out.
  GroupDB::InsertOrReplace(record);
  // A result that is neither of the two is announced like a new application. The expression below
  // picks one of the three events and calls it with the record.
  const bool isAccepted = record.HandleResult == Constant::AcceptApplication;
  const bool isRejected = record.HandleResult == Constant::RejectApplication;
  (isAccepted   ? Mgr.listener.OnGroupApplicationAccepted
   : isRejected ? Mgr.listener.OnGroupApplicationRejected
                : Mgr.listener.OnGroupApplicationAdded)(record);
  Mgr.CheckRedGuildApplication();
}

void GroupMsgHandler::OnBeInvited(const pb::BeInvitedToGroupTips& tips) {
  const LocalGroupInvite invitation = GroupConvert::ServerDataToLocal(tips);
  if (invitation.GroupID.empty()) return;
  UserDB::UpdateUserInfo(tips.fromuser());
  // Invitations have no table here, so `Mgr` keeps them. This comes before the event, so that a
  // listener can already find the invitation there.
  Mgr.KeepInvite(invitation);
  Mgr.listener.OnGroupBeInvited(invitation);
}

void GroupMsgHandler::OnInviteAnswered(const pb::MemberBeInvitedToGroupTips& answer) {
  const std::string& userId = answer.inviteuser().userid();
  // Any other result raises no event.
  if (answer.handleresult() == Constant::AcceptApplication) {
    Mgr.listener.OnGroupInviteAccepted(answer.groupid(), userId);
  } else if (answer.handleresult() == Constant::RejectApplication) {
    Mgr.listener.OnGroupInviteRejected(answer.groupid(), userId);
  }
}

// Also deletes the applications, which the player can no longer answer.
void GroupMsgHandler::DeleteJoinedGroupImmediately(const std::string& groupId) {
  LocalGroup unknown;
  unknown.GroupID = groupId;
  // Reads the group before it is deleted, so that the listeners still get its name and type. If it
  // is not stored, a record with only the ID takes its place, and members or applications left
  // under that ID are deleted all the same.
  const LocalGroup group = GroupDB::GetJoinedGroup(groupId).value_or(unknown);
  GroupDB::DeleteItem(group);
  GroupDB::DeleteAllMembers(groupId);
  GroupDB::DeleteApplications(groupId);
  Mgr.asked.clear();  // the player may join the group again at once
  Mgr.listener.OnJoinedGroupDeleted(group);
  Mgr.CheckRedGuildApplication();
}

void GroupMsgHandler::DeleteMemberImmediately(const std::string& groupId,
                                              const std::string& userId) {
  GroupDB::DeleteMember(groupId, userId);
  // Only the two IDs are set, so a listener cannot rely on the other fields, such as the role. The
  // event is raised even if no such member was stored.
  LocalGroupMember gone;
  gone.GroupID = groupId;
  gone.UserID = userId;
  Mgr.listener.OnGroupMemberDeleted(gone);
}

void GroupMsgHandler::UpdateMemberImmediately(const LocalGroupMember& changed) {
  const auto group = GroupDB::GetJoinedGroup(changed.GroupID);
  // UpdateItem below does nothing for a member who is not stored. If the player is in the group,
  // the complete member list is requested to bring the missing row.
  const bool isNew = group && !GroupDB::IsGroupMember(changed.GroupID, changed.UserID);
  if (isNew) Mgr.SyncGroupMemberByGroupID(group->GroupID, group->GroupType);
  GroupDB::UpdateItem(changed);
  // Requests the applications again, because with a new role, the player may see them or no longer
  // see them.
  if (LoginHelper::IsSelf(changed.UserID)) Mgr.SyncGroupAdminApplicationList();
  Mgr.listener.OnGroupMemberChanged(changed);
}

void GroupMsgHandler::UpdateMemberCount(const std::string& groupId) {
  auto group = GroupDB::GetJoinedGroup(groupId);
  // Has to run after the member rows have changed, because it counts them. If the group says 20
  // and 19 rows are left, 19 is saved and announced. If the numbers already agree, nothing is
  // written and no event is raised.
  const std::uint32_t count = GroupDB::GetGroupMemberCount(groupId);
  if (!group || group->MemberCount == count) return;
  group->MemberCount = count;
  GroupDB::UpdateItem(*group);
  Mgr.listener.OnGroupInfoChanged(*group);
}

}  // namespace racer::social
