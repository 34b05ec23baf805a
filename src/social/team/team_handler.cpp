/*
 * Answers questions about the player's team from the local group database, and runs two flows:
 * founding a team for invited friends, and asking about invitations to other teams. Invite sends
 * an invitation directly if there is a team; otherwise it remembers the friend and starts the
 * founding. The event for a joined group then ends that flow in OnTeamAdded, which invites the
 * friends who are still waiting. TryShowNotification takes one invitation from the groups, and the
 * callbacks of its dialog lead to Answer and OnQuestionClosed.
 */
#include "social/team/team_handler.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Localise;

namespace {

pb::GroupInfo MakeTeam() {
  pb::GroupInfo team;
  team.set_groupname(fmt::format("Player {}'s Team", net::LoginHelper::GetUserId()));
  team.set_grouptype(static_cast<std::int32_t>(GroupType::Team));
  return team;
}

}  // namespace

std::optional<LocalGroup> TeamHandler::GetLocalTeam() {
  return GroupDB::GetJoinedGroupByType(GroupType::Team);
}

std::vector<LocalGroupMember> TeamHandler::GetLocalTeamMembers() {
  const auto team = GetLocalTeam();
  return team ? GroupDB::GetGroupMemberListByGroupID(team->GroupID)
              : std::vector<LocalGroupMember>();
}

std::string TeamHandler::GetOwnerId() {
  const auto team = GetLocalTeam();
  return team ? team->OwnerUserID : "";
}

bool TeamHandler::CanInvite() {
  // Without a team the answer is true, because TeamInviteHandler::Invite then founds one.
  const auto team = GetLocalTeam();
  return !team || team->InviteSwitch == Constant::SwitchOn ||
         net::LoginHelper::IsSelf(team->OwnerUserID);
}

bool TeamHandler::InviteUserToGroup(const std::string& userId) {
  if (CanInvite()) {
    core::Context::Services<SocialController>().TeamInviteHandler.Invite(userId);
    return true;
  }
  core::TipsDialog::ShowDialog(Localise("insufficient_permissions"));
  return false;
}

void TeamHandler::Join(const std::string& groupId) {
  const auto team = GetLocalTeam();
  // A count of 1 means that the player is alone in the team, so nobody else is left behind. With 2
  // members the request is not sent.
  if (team && team->MemberCount != 1) {
    return core::TipsDialog::ShowDialog(Localise("team_application_fail_in_team"));
  }
  auto& social = core::Context::Services<SocialController>();
  // Set before the request, so that OnJoinedGroupAdded already finds the ID when the group
  // arrives.
  social.TeamInviteHandler.Await(groupId);
  social.group.JoinGroup(groupId);
}

TeamInviteHandler::TeamInviteHandler(Group& groups) : groups(groups) {
  groups.listener.OnGroupBeInvited += engine::Bind<&TeamInviteHandler::OnGroupBeInvited>(this);
  groups.listener.OnJoinedGroupAdded += engine::Bind<&TeamInviteHandler::OnJoinedGroupAdded>(this);
}

void TeamInviteHandler::Invite(const std::string& userId) {
  const auto team = TeamHandler::GetLocalTeam();
  if (team) return groups.InviteUserToGroup(team->GroupID, {userId});
  // The first friend is already part of the request that creates the team, so a second invitation
  // would be a duplicate. Inviting a and then b before the team exists leaves a in first and b in
  // others.
  if (userId != first) others.insert(userId);
  Found(userId);
}

void TeamInviteHandler::Found(const std::string& firstFriend) {
  // Sets first together with the request, so it names the friend whom the request contains. That
  // friend leaves others, or OnTeamAdded would invite him again.
  const auto create = [&] {
    first = firstFriend;
    others.erase(first);
    return groups.CreateGroup(MakeTeam(), first.empty() ? Group::UserIds() : Group::UserIds{first});
  };
  founding.Order(EventNameConst::GroupCreate, create, net::DB::Watch(&TeamHandler::IsInTeam),
                 [this](bool isDone) { OnFounded(isDone); });
}

// If the server has confirmed the team but not sent it yet, waits for it. Otherwise, the player
// could found a second team.
void TeamInviteHandler::OnFounded(bool isDone) {
  if (TeamHandler::IsInTeam()) return;
  const auto forget = [this](bool) {
    first.clear();
    others.clear();
  };
  // After a failure the friends are dropped, or a team joined later would invite them.
  if (!isDone) return forget(false);
  const auto ask = [this] {
    groups.SyncGroupJoinedList();
    return true;
  };
  founding.Order(EventNameConst::GroupJoinedList, ask, net::DB::Watch(&TeamHandler::IsInTeam),
                 forget);
}

// Empties both fields before it uses them, so that the next team starts without old friends. With
// a in first and b in others, the player sees one message for a, and only b is sent an invitation.
void TeamInviteHandler::OnTeamAdded(const LocalGroup& team) {
  if (!std::exchange(first, "").empty()) core::TipsDialog::ShowDialog(Localise("team_invite"));
  const std::set<std::string> invited = std::exchange(others, {});
  if (!invited.empty()) groups.InviteUserToGroup(team.GroupID, {invited.begin(), invited.end()});
}

// Needs nothing from the invitation itself, because TryShowNotification pops it from the groups
// when it can ask.
void TeamInviteHandler::OnGroupBeInvited(const LocalGroupInvite&) {
  core::Bus().Publish(core::AdvertiseShowNext{});
}

// Puts back what TryShowNotification popped, and allows the next question, which isAsking would
// otherwise block.
void TeamInviteHandler::OnQuestionClosed(const LocalGroupInvite& invitation) {
  isAsking = false;
  groups.KeepInvite(invitation);  // until the player has answered
}

void TeamInviteHandler::Answer(const LocalGroupInvite& invitation, bool isAccepted) {
  if (isAccepted) {
    Await(invitation.GroupID);
    groups.AcceptGroupInvite(invitation.GroupID, invitation.InviterUserID);
  } else {
    groups.RefuseGroupInvite(invitation.GroupID, invitation.InviterUserID);
  }
  core::Bus().Publish(core::AdvertiseShowNext{});  // shows the next invitation
}

void TeamInviteHandler::OnJoinedGroupAdded(const LocalGroup& group) {
  // The event also reports other types of groups, and those must not use up the friends who wait
  // for a team.
  if (group.Is(GroupType::Team)) OnTeamAdded(group);
  if (group.GroupID != std::exchange(awaited, "")) return;
  core::TipsDialog::ShowDialog(Localise("tip_group_joined"));
}

void TeamInviteHandler::TryShowNotification() {
  // Both checks come before the pop, because a popped invitation is gone from the groups until
  // OnQuestionClosed returns it.
  if (isAsking || core::Dialog<>::IsClosingAll()) return;
  const auto invitation = groups.PopGroupInvites();
  if (!invitation) return;
  isAsking = true;
  core::CommonMsgDialogCtx question;
  question.Title = Localise("Notice");
  question.Msg = Localise("team_create_withyou_tips",
                          UserDB::GetUserInfo(invitation->InviterUserID).GetDisplayName());
  question.BtnTxtPositive = Localise("confirm");
  question.BtnTxtNegative = Localise("cancel");
  // Each callback holds its own copy, because the local invitation ends with this method, long
  // before the player answers.
  question.OnCloseEvent = [closed = engine::Bind<&TeamInviteHandler::OnQuestionClosed>(this),
                           invitation = *invitation] { closed(invitation); };
  const auto answer = engine::Bind<&TeamInviteHandler::Answer>(this);
  question.PositiveAction = [answer, invitation = *invitation] { answer(invitation, true); };
  question.NegativeAction = [answer, invitation = *invitation] { answer(invitation, false); };
  core::Open<core::CommonMsgDialog>(std::move(question));
}

}  // namespace racer::social
