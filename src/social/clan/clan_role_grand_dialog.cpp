/*
 * Lets the player pick a new role for one clan member and confirm it. Show builds a row for each
 * role on offer, OnRoleClick moves the mark, and OnConfirmClick asks once more before anything is
 * sent. CurRole stays as it was when the dialog opened, while MarkedRole follows the taps; the two
 * being equal means that nothing has been chosen.
 */
#include "social/clan/clan_role_grand_dialog.h"

#include "core/dialog/ask_to_confirm.h"
#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_member_operate.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Localise;

RACER_COMPONENT(ClanRoleToggleItem);
RACER_COMPONENT(ClanRoleGrandDialog);

namespace {

// Only the leader can make another member the leader.
std::vector<LocalGroupRole> GetToggleData(std::int32_t currentRole) {
  const bool isOwner =
      ClanHandler::GetMemberRole(net::LoginHelper::GetUserId()) == GroupRole::GroupOwner;
  std::vector<LocalGroupRole> roles = ClanHandler::GetGroupRoles();
  std::erase_if(roles, [&](const LocalGroupRole& role) {
    // The current role is left out because choosing it would change nothing. If a manager opens
    // this for a plain member and the clan has the roles owner, manager and member, only manager
    // remains.
    return role.RoleId == currentRole || (role.RoleId == GroupRole::GroupOwner && !isOwner);
  });
  return roles;
}

}  // namespace

void ClanRoleToggleItem::Setup(const LocalGroupRole& role) {
  RoleInfo = role;
  nameText->SetText(GroupRoleUtil::GetRoleName(role));
}

void ClanRoleToggleItem::SetMark(bool isMarked) {
  toggleMark->SetActive(isMarked);
  body->SetStyle(isMarked ? "rowClaimable" : "row");
}

void ClanRoleGrandDialog::Show() {
  Dialog::Show();
  const LocalGroupMember& member = dialogContext.MemberInfo;
  // Both start equal, and the current role has no row, so no row is marked at first.
  CurRole = MarkedRole = member.RoleLevel;
  membershipGuard.Begin(member.GroupID, [this] { Close(); });
  userHead->Setup(member.UserID);
  userName->Setup(member.UserID);
  currentRoleText->SetText(
      GroupRoleUtil::GetRoleName(GroupDB::GetGroupRole(member.GroupID, CurRole)));
  const std::vector<LocalGroupRole> roles = GetToggleData(CurRole);
  roleItemPool.emplace(roleToggleItemPre);
  const auto items = roleItemPool->InstantiateAll(static_cast<int>(roles.size()), *roleItemParent);
  for (std::size_t i = 0; i < items.size(); ++i) items[i]->Setup(roles[i]);
  SetMarks();
}

// Goes through the active rows and compares each with MarkedRole, so marking one also clears the
// one before.
void ClanRoleGrandDialog::SetMarks() {
  for (ClanRoleToggleItem* item : roleItemPool->GetAllActivationItem()) {
    item->SetMark(item->GetRole().RoleId == MarkedRole);
  }
}

void ClanRoleGrandDialog::OnRoleClick(engine::Ref<ClanRoleToggleItem> item) {
  MarkedRole = item->GetRole().RoleId;
  SetMarks();
}

void ClanRoleGrandDialog::OnConfirmClick() {
  if (MarkedRole == CurRole) {
    return core::TipsDialog::ShowDialog(Localise("no_role_select"));
  }
  const LocalGroupMember& member = dialogContext.MemberInfo;
  const net::LocalUser user = UserDB::GetUserInfo(member.UserID);
  const auto role = GroupDB::GetGroupRole(member.GroupID, MarkedRole);
  core::AskToConfirm(
      Localise("group"),
      fmt::format("{} {}", user.GetDisplayName(), GroupRoleUtil::GetRoleName(role)),
      [dialog = engine::Ref<ClanRoleGrandDialog>(this), member, user, marked = MarkedRole] {
        // The member, user and chosen role were captured by value, so the change goes ahead even
        // if this dialog has already closed.
        if (dialog) dialog->Close();
        // Ownership is not set like other roles: it goes through the transfer dialog, and
        // SetGroupMemberInfo is not called.
        if (marked == GroupRole::GroupOwner) {
          return ClanMemberOperate::ShowTransferDialog(member.GroupID, user);
        }
        core::Context::Services<SocialController>().group.SetGroupMemberInfo(member.GroupID,
                                                                             member.UserID, marked);
      });
}

}  // namespace racer::social
