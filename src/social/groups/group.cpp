/*
 * Builds the group requests and sends them in one of two ways. Simple requests go through Send,
 * which reports whether they went out. The others go to `joins`, `invitations` or `orders`, most
 * of them with a condition that reads from GroupDB whether the change has arrived. Nothing here
 * writes to the group tables. The class itself keeps the unanswered invitations and the recent
 * requests, which IsRepeated uses to stop repeated taps.
 */
#include "social/groups/group.h"

#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/loop/time.h"
#include "engine/task/waits.h"
#include "net/db/db.h"
#include "net/ws/ws_client.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_helper.h"
#include "social/groups/group_db.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {

using net::DB;
using Events = EventNameConst;

namespace {

void Log(std::string_view label, const google::protobuf::Message& request) {
  SocialHelper::Log(fmt::format("====={}", label), request, "=====: ");
}
template <class Event, class Request>
bool Send(std::string_view label, const Event& event, const Request& request) {
  // Logged before sending, so the log also shows requests that could not be sent.
  Log(label, request);
  return net::WsClient::Instance().SendEvent(event, request);
}

void ShowTip(std::string_view term) { core::TipsDialog::ShowDialog(engine::Localise(term)); }

engine::Task<> ConfirmInvitation(engine::Ref<Group> groups) {
  constexpr float RefusalTime = 0.5f;
  co_await engine::RealSeconds(RefusalTime);
  // The Group may have been destroyed during the wait, so the reference is tested again before the
  // tip is shown.
  if (groups) ShowTip("team_invite");
}

// Creates a request with an operation ID.
template <class Request>
Request Make() {
  Request request;
  // Each request gets a new ID, so two requests with the same content still differ. IsRepeated has
  // to remove it before it compares them.
  request.set_operationid(SocialHelper::NewOperationId());
  return request;
}
// Creates a request that also names the player and a group.
template <class Request>
Request Make(const std::string& groupId) {
  auto request = Make<Request>();
  request.set_opuserid(SocialHelper::UserId());
  request.set_groupid(groupId);
  return request;
}

void AddAll(google::protobuf::RepeatedPtrField<std::string>& list, const Group::UserIds& userIds) {
  list.Assign(userIds.begin(), userIds.end());
}

}  // namespace

// The caller becomes the owner of the invitation: it is no longer in GroupInvites, and is lost
// unless KeepInvite puts it back. Returns nullopt if none is left.
std::optional<LocalGroupInvite> Group::PopGroupInvites() {
  if (GroupInvites.empty()) return std::nullopt;
  const LocalGroupInvite newest = std::move(GroupInvites.back());
  GroupInvites.pop_back();
  return newest;
}

// Replaces an older invitation to the same group, so each group appears once, and moves it to the
// end, where PopGroupInvites takes it first.
void Group::KeepInvite(const LocalGroupInvite& invitation) {
  ForgetInvite(invitation.GroupID);
  GroupInvites.push_back(invitation);
}

void Group::ForgetInvite(const std::string& groupId) {
  std::erase_if(GroupInvites, [&](const auto& one) { return one.GroupID == groupId; });
}

void Group::CheckRedGuildApplication() {
  auto* const dots = core::Context::FindService<ui::RedDotManager>();
  // Does nothing while the red dot service does not exist.
  if (!dots) return;
  const auto waiting = GroupDB::GetAdminGroupApplicationByGroupType(GroupType::Clan, true);
  // Also called with a count of 0, so that the dot learns when nobody is waiting any more.
  dots->SetInvoke(ui::RedDotConst::HomeClanApplication, static_cast<int>(waiting.size()), false);
}

bool Group::CreateGroup(const pb::GroupInfo& groupInfo, const UserIds& memberList) {
  auto request = Make<pb::CreateGroupReq>();
  request.set_owneruserid(SocialHelper::UserId());
  *request.mutable_groupinfo() = groupInfo;
  // Sets just the ID of each member. The player is named separately, as the owner.
  for (const std::string& userId : memberList) request.add_initmemberlist()->set_userid(userId);
  return Send(__func__, Events::GroupCreate, request);
}

// Whether the same request was sent so recently that the player still sees the message about it.
template <class Request>
bool Group::IsRepeated(Request request) {
  const double now = engine::Time::SinceStart();
  // Old entries go first, so the map stays small and an expired request counts as new. If
  // DefaultShowTime were 2 s, a request sent at 10 s would block the same one at 11.5 s, but not
  // at 12.5 s.
  std::erase_if(asked, [now](const auto& one) {
    return now - one.second > core::TipsDialog::DefaultShowTime;
  });
  // Works on a copy, so the caller's request keeps its operation ID.
  request.clear_operationid();
  // The serialized content is the key, so another group, message or list of users makes a
  // different request. A repeat does not renew the stored time: the period counts from the first
  // sending.
  return !asked.try_emplace(request.SerializeAsString(), now).second;
}

void Group::JoinGroup(const std::string& groupId, const std::string& msg) {
  auto request = Make<pb::JoinGroupReq>();
  request.set_groupid(groupId);
  request.set_reqmessage(msg);
  // Must come before the sending, because the check also records the request. A repeated tap shows
  // the same message as the first one, but ends here.
  if (IsRepeated(request)) return ShowTip("label_friend_applied");
  Log(__func__, request);
  // The join counts as arrived once the group is among the joined ones. The roll-back clears all
  // of `asked`, so the player can try again at once without being taken for a repeated tap.
  joins.Send(Events::GroupJoin, request,
             {.hasArrived = [groupId] { return GroupDB::GetJoinedGroup(groupId).has_value(); },
              .rollBack = [this] { asked.clear(); },
              .onSent = [] { ShowTip("label_friend_applied"); }});
}

// True means that the request was sent. The stored group is not touched here.
bool Group::QuitGroup(const std::string& groupId) {
  auto request = Make<pb::QuitGroupReq>();
  request.set_groupid(groupId);
  return Send(__func__, Events::GroupQuit, request);
}

void Group::TransferGroup(const std::string& groupId, const std::string& newOwnerId) {
  auto request = Make<pb::TransferGroupOwnerReq>();
  request.set_groupid(groupId);
  request.set_oldowneruserid(SocialHelper::UserId());
  request.set_newowneruserid(newOwnerId);
  Log(__func__, request);
  // Copies the IDs, because the condition can be tested after this call has returned. A group that
  // is not stored counts as not done.
  const auto isDone = [groupId, newOwnerId] {
    const auto group = GroupDB::GetJoinedGroup(groupId);
    return group && group->OwnerUserID == newOwnerId;
  };
  orders.Give(Events::GroupTransfer, request, DB::Watch(isDone));
}

void Group::KickGroupUser(const std::string& groupId, const UserIds& userIds) {
  auto request = Make<pb::KickGroupMemberReq>(groupId);
  AddAll(*request.mutable_kickeduseridlist(), userIds);
  Log(__func__, request);
  // Done when none of the users is a stored member any more. If two are kicked and one is still
  // stored, the order stays open. An empty list is done from the start.
  const auto isDone = [groupId, userIds] {
    return std::ranges::none_of(userIds, [&](const std::string& userId) {
      return GroupDB::IsGroupMember(groupId, userId);
    });
  };
  orders.Give(Events::GroupKickUser, request, DB::Watch(isDone));
}

bool Group::AddUserToGroup(const std::string& groupId, const UserIds& userIds) {
  auto request = Make<pb::AddUserToGroupReq>(groupId);
  AddAll(*request.mutable_inviteduseridlist(), userIds);
  return Send(__func__, Events::GroupAddUser, request);
}

bool Group::ProcessGroupApplication(const std::string& groupId, const std::string& fromUserId,
                                    std::int32_t handleResult) {
  auto request = Make<pb::GroupApplicationResponseReq>(groupId);
  request.set_fromuserid(fromUserId);
  request.set_handleresult(handleResult);
  return Send(__func__, Events::GroupApplicationResponse, request);
}

bool Group::ProcessGroupAllApplication(const std::string& groupId, std::int32_t handleResult) {
  // Names no applicant, unlike ProcessGroupApplication, because the result applies to everyone who
  // is waiting in the group.
  auto request = Make<pb::GroupApplicationResponseReq>(groupId);
  request.set_handleresult(handleResult);
  return Send("ProcessAllGroupApplication", Events::GroupAllApplicationResponse, request);
}

void Group::InviteUserToGroup(const std::string& groupId, const UserIds& userIds) {
  auto request = Make<pb::InviteUserToGroupReq>();
  request.set_groupid(groupId);
  AddAll(*request.mutable_inviteduseridlist(), userIds);
  // Unlike JoinGroup, drops a repeated tap without a message, since the confirmation of the first
  // one is shown or about to come.
  if (IsRepeated(request)) return;
  Log(__func__, request);
  // Stops the pending confirmation, so that a refusal within the half second is not followed by a
  // message that the invitation was sent. Also lets the player invite the same users again at
  // once.
  const auto rollBack = [this] {
    asked.clear();
    engine::StopTask(invited);
  };
  invitations.Send(Events::GroupInviteUser, request,
                   {.rollBack = rollBack, .onSent = [this] { ScheduleConfirmation(); }});
}

// Tells the player after a moment that the invitation was sent. This gives the server time to
// refuse it, for example because the team is full.
void Group::ScheduleConfirmation() {
  // Restarts the wait, so invitations in quick succession share one message. Two sent at 0 s and
  // 0.3 s are confirmed once, at 0.8 s.
  engine::StopTask(invited);
  invited = engine::StartTask(ConfirmInvitation(this));
}

// Forgets the invitation at once. If the player's answer is lost, the server sends the invitation
// again after the next login.
void Group::ProcessGroupInvite(const std::string& groupId, const std::string& fromUserId,
                               std::int32_t handleResult) {
  auto request = Make<pb::ResponseBeInvitedToGroupReq>();
  request.set_groupid(groupId);
  request.set_fromuser(fromUserId);
  request.set_handleresult(handleResult);
  Log(__func__, request);
  const bool isAccepted = handleResult == Constant::AcceptApplication;
  // A refusal leaves no trace in the group tables to wait for, so its condition is true at once.
  // An acceptance is done when the group has been stored as joined.
  const auto isDone = [groupId, isAccepted] {
    return !isAccepted || GroupDB::GetJoinedGroup(groupId);
  };
  orders.Give(Events::GroupInviteResp, request, DB::Watch(isDone));
  ForgetInvite(groupId);
}

void Group::AcceptGroupInvite(const std::string& groupId, const std::string& fromUserId) {
  ProcessGroupInvite(groupId, fromUserId, Constant::AcceptApplication);
}
void Group::RefuseGroupInvite(const std::string& groupId, const std::string& fromUserId) {
  ProcessGroupInvite(groupId, fromUserId, Constant::RejectApplication);
}

bool Group::SetGroupInfo(const pb::GroupInfoForSet& groupInfoForSet) {
  auto request = Make<pb::SetGroupInfoReq>();
  request.set_opuserid(SocialHelper::UserId());
  *request.mutable_groupinfoforset() = groupInfoForSet;
  return Send(__func__, Events::GroupInfoSet, request);
}

void Group::SetGroupMemberInfo(const std::string& groupId, const std::string& userId,
                               std::int32_t role) {
  auto request = Make<pb::SetGroupMemberInfoReq>(groupId);
  request.set_userid(userId);
  request.mutable_rolelevel()->set_value(role);
  Log(__func__, request);
  // Needs both the member and the requested role in the database. A member who is not stored
  // leaves the order open.
  const auto isDone = [groupId, userId, role] {
    const auto member = GroupDB::GetGroupMemberInfo(groupId, userId);
    return member && member->RoleLevel == role;
  };
  orders.Give(Events::GroupMemberInfoSet, request, DB::Watch(isDone));
}

// Sends just a name. UpdateGroupRole, in contrast, identifies an existing role by its ID.
bool Group::AddGroupRole(const std::string& groupId, const std::string& roleName) {
  auto request = Make<pb::GroupRoleAddReq>();
  request.set_groupid(groupId);
  request.mutable_roleinfo()->set_rolename(roleName);
  return Send(__func__, Events::GroupRoleAdd, request);
}

bool Group::UpdateGroupRole(const LocalGroupRole& groupRole) {
  auto request = Make<pb::GroupRoleUpdateReq>();
  request.set_groupid(groupRole.GroupID);
  // Sends all four values, not just the changed one, so the caller should start from the stored
  // role and alter what it needs.
  pb::RoleInfo& role = *request.mutable_roleinfo();
  role.set_roleid(groupRole.RoleId);
  role.set_rolename(groupRole.RoleName);
  role.set_rolepower(groupRole.RolePower);
  role.set_noteditable(groupRole.NotEditable);
  return Send(__func__, Events::GroupRoleUpdate, request);
}

bool Group::GroupSwitch(const std::string& groupId, std::int32_t switchValue,
                        std::string_view eventName) {
  // All switches share one request type, and the event name alone tells the server which one is
  // meant. It also serves as the label in the log.
  auto request = Make<pb::GroupSwitchReq>(groupId);
  request.set_switch_(switchValue);
  return Send(eventName, eventName, request);
}

void Group::SyncGroupAdminApplicationList() {
  auto request = Make<pb::GetGroupApplicationListReq>();
  request.set_fromuserid(SocialHelper::UserId());
  Send(__func__, Events::GroupAdminApplicationList, request);
}

void Group::SyncGroupJoinedList() {
  auto request = Make<pb::GetJoinedGroupListReq>();
  request.set_opuserid(SocialHelper::UserId());
  request.set_fromuserid(SocialHelper::UserId());
  Send(__func__, Events::GroupJoinedList, request);
}

// The answer comes later, through GroupMsgHandler, so the stored members are unchanged when this
// returns.
void Group::SyncGroupMemberByGroupID(const std::string& groupId, std::int32_t groupType) {
  constexpr std::int32_t AllMembers = -1;
  auto request = Make<pb::GetGroupMemberListReq>(groupId);
  request.set_grouptype(groupType);
  request.set_filter(AllMembers);
  Send(__func__, Events::GroupAllMemberList, request);
}

// Team and clan suggestions differ just in the event. Each has its own answer event, so the
// handler can tell the two lists apart.
void Group::GetGroupRecommend(std::string_view eventName) {
  auto request = Make<pb::RecommendGroupsReq>();
  request.set_opuserid(SocialHelper::UserId());
  Send(fmt::format("GetGroupRecommend {}", eventName), eventName, request);
}
void Group::GetTeamRecommend() { GetGroupRecommend(Events::GroupTeamRecommend); }
void Group::GetClanRecommend() { GetGroupRecommend(Events::GroupClanRecommend); }

void Group::SearchGroup(const std::string& keyWord, GroupType groupType) {
  pb::SearchGroupsReq request;
  request.set_keyword(keyWord);
  request.set_grouptype(static_cast<std::int32_t>(groupType));
  Send(__func__, Events::GroupSearch, request);
}

// The result arrives through the listener's OnGroupInfoReq, also when there is no such group.
void Group::GetGroupInfo(const std::string& groupId) {
  Send("SyncGroupInfo", Events::GroupInfo, Make<pb::GetGroupsInfoReq>(groupId));
}

}  // namespace racer::social
