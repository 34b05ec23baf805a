#include "social/team/team_handler.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Localise;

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

pb::GroupInfo TeamHandler::MakeTeam() {
  pb::GroupInfo team;
  team.set_groupname(fmt::format("Player {}'s Team", net::LoginHelper::GetUserId()));
  team.set_grouptype(static_cast<std::int32_t>(GroupType::Team));
  return team;
}

bool TeamHandler::InviteUserToGroup(const std::string& userId) {
  auto& groups = core::Context::Services<SocialController>().group;
  const auto team = GetLocalTeam();
  if (!team) {
    groups.CreateGroup(MakeTeam(), {userId});
    return true;
  }
  if (team->InviteSwitch != Constant::SwitchOn && !net::LoginHelper::IsSelf(team->OwnerUserID)) {
    core::TipsDialog::ShowDialog(Localise("insufficient_permissions"));
    return false;
  }
  groups.InviteUserToGroup(team->GroupID, {userId});
  return true;
}

TeamInviteHandler::TeamInviteHandler(Group& groups) : groups(groups) {
  groups.listener.OnGroupBeInvited += engine::Bind<&TeamInviteHandler::OnGroupBeInvited>(this);
}

void TeamInviteHandler::OnGroupBeInvited(const LocalGroupInvite&) {
  core::Bus().Publish(core::AdvertiseShowNext{});
}

void TeamInviteHandler::TryShowNotification() {
  const auto invitation = groups.PopGroupInvites();
  if (!invitation) return;
  core::CommonMsgDialogCtx question;
  question.Title = Localise("Notice");
  question.Msg = Localise("team_create_withyou_tips",
                          UserDB::GetUserInfo(invitation->InviterUserID).GetDisplayName());
  question.BtnTxtPositive = Localise("confirm");
  question.BtnTxtNegative = Localise("cancel");
  question.PositiveAction = [invitation = *invitation] {
    core::Context::Services<SocialController>().group.AcceptGroupInvite(invitation.GroupID,
                                                                        invitation.InviterUserID);
  };
  question.NegativeAction = [invitation = *invitation] {
    core::Context::Services<SocialController>().group.RefuseGroupInvite(invitation.GroupID,
                                                                        invitation.InviterUserID);
  };
  core::Open<core::CommonMsgDialog>(std::move(question));
}

}  // namespace racer::social
