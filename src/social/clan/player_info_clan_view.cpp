/*
 * Fills the clan part of a player's card. Setup reads the player's own clan through ClanHandler
 * and another player's from the group caches, then ends in SetInfoView or SetEmptyView. Both set
 * the same four parts, so a card that is reused keeps nothing of the previous player.
 */
#include "social/clan/player_info_clan_view.h"

#include "core/dialog/tips_dialog.h"
#include "core/platform/reg.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "social/clan/clan_handler.h"
#include "social/groups/group_db.h"

namespace racer::social {

RACER_COMPONENT(PlayerInfoClanView);

void PlayerInfoClanView::Setup(const net::LocalUserEx& player) {
  if (net::LoginHelper::IsSelf(player.UserID)) {
    const auto clan = ClanHandler::GetLocalClan();
    if (!clan) return SetEmptyView();
    const auto role = ClanHandler::GetMemberRoleData(player.UserID);
    return SetInfoView(clan->GroupName, GroupRoleUtil::GetRoleName(role), clan->FaceURL);
  }
  const auto clan = GroupDB::LoadGroupInfoCache(player.ClanID);
  const auto member = GroupDB::LoadGroupMemberInfoCache(player.ClanID, player.UserID);
  // Both records are needed: a known clan without the member's record still gives the empty view.
  if (!clan || !member) return SetEmptyView();
  const auto& roles = clan->GroupRoleList;
  // The member's RoleLevel is matched against RoleId: level 20 finds the role with ID 20. If no
  // role matches, the clan is still shown, with an empty role name.
  const auto role = std::ranges::find_if(
      roles, [&](const LocalGroupRole& one) { return one.RoleId == member->RoleLevel; });
  SetInfoView(clan->LocalGroup.GroupName,
              role == roles.end() ? "" : GroupRoleUtil::GetRoleName(*role),
              clan->LocalGroup.FaceURL);
}

void PlayerInfoClanView::SetInfoView(const std::string& name, const std::string& role,
                                     const std::string& faceUrl) {
  clanIcon->GetObject().SetActive(true);
  clanIcon->Setup(faceUrl);
  clanName->SetText(name);
  roleName->SetText(role);
  emptyView->SetActive(false);
}

void PlayerInfoClanView::SetEmptyView() {
  clanIcon->GetObject().SetActive(false);
  clanName->SetText("");
  roleName->SetText("");
  emptyView->SetActive(true);
}

void PlayerInfoClanView::OnGuildNameClick() {
  core::Reg::PlatformAPI().CopyToClipboard(clanName->GetText());
  core::TipsDialog::ShowDialog(engine::Localise("copy_success"));
}

}  // namespace racer::social
