/*
 * Runs the clan tab for players with and without a clan. For members, the tab hands the clan's ID
 * to the info and member panels. The info panel reads the group from the local database and passes
 * it on to the menu, whose actions work on that copy. Permissions are not part of the copy: the
 * menu looks them up whenever it sets its buttons. Group events trigger these reads again.
 */
#include "social/clan/clan_hall.h"

#include "core/dialog/ask_to_confirm.h"
#include "core/dialog/tips_dialog.h"
#include "core/kits/string_kit.h"
#include "core/kits/text_kit.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_screens.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_screens.h"
#include "social/groups/group_db.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {

using engine::Localise;
using net::LoginHelper;
using ui::RedDotConst;

RACER_COMPONENT(ClanMainBubble);
RACER_COMPONENT(ClanInfoPanel);
RACER_COMPONENT(ClanHallWithinV2);
RACER_COMPONENT(ClanHallOutside);

void ClanMainBubble::OnCreated() {
  TipsBubbleBase::OnCreated();
  auto& listener = core::Context::Services<SocialController>().group.listener;
  // Role and member changes can alter what the player may do, so both events set the buttons
  // again.
  refresh.Follow(*this, [this] { SetView(); });
  refresh.Follow(listener.OnGroupRoleUpdate);
  refresh.Follow(listener.OnGroupMemberChanged);
}

void ClanMainBubble::SetLocalGroup(const social::LocalGroup& group) {
  // A refresh of the same clan leaves an open menu alone. Another ID closes it, because its
  // buttons were chosen for the former clan.
  if (LocalGroup.GroupID != group.GroupID) HideTips();
  LocalGroup = group;
}

void ClanMainBubble::SetView() {
  const auto role = ClanHandler::GetMemberRoleData(LoginHelper::GetUserId());
  // No clan, or a role that the clan does not define, counts as power 0.
  const std::uint32_t power = role ? role->RolePower : 0;
  applicationBtn->SetActive(ClanManager::HasPower(power, GroupRolePerm::GroupApplication));
  settingBtn->SetActive(ClanManager::HasPower(power, GroupRolePerm::GroupInfoModify));
}

void ClanMainBubble::OnClickBubble() {
  // The buttons are set before the menu appears, so it opens with the current permissions.
  SetView();
  ShowTipsBelow(*bubblePos);
}

void ClanMainBubble::OnClickQuit() {
  HideTips();
  // Quit runs only after the player confirms. By then the menu may be gone, hence the test, and
  // Quit checks the group data as it is at that moment.
  core::AskToConfirm(Localise("label_club_leave"), Localise("label_club_leave_confirm"),
                     [menu = engine::Ref<ClanMainBubble>(this)] {
                       if (menu) menu->Quit();
                     });
}

void ClanMainBubble::Quit() {
  const std::string& clan = LocalGroup.GroupID;
  // An owner can leave only as the last member: with 5 members the tip appears, with 1 the request
  // goes out. The count comes from the local database, and a count of 0 also stops the owner.
  if (LoginHelper::IsSelf(LocalGroup.OwnerUserID) && GroupDB::GetGroupMemberCount(clan) != 1) {
    return core::TipsDialog::ShowDialog(Localise("tip_club_leave_manager"));
  }
  // The watch keeps its own copy of the ID, because a refresh can replace LocalGroup while the
  // answer is pending. Its condition holds once the clan is no longer among the joined groups.
  leaving.Order(
      *this, EventNameConst::GroupQuit,
      [&] { return core::Context::Services<SocialController>().group.QuitGroup(clan); },
      net::DB::Watch([clan] { return !GroupDB::GetJoinedGroup(clan); }));
}

void ClanMainBubble::OnClickApplication() {
  HideTips();
  core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, LocalGroup.GroupID});
}

void ClanMainBubble::OnClickSetting() {
  HideTips();
  core::Open<ClanSettingDialog>(ClanSettingCtx{{}, LocalGroup});
}

void ClanMainBubble::OnClickChat() {
  HideTips();
  core::Open<ChatDialog>(
      ChatDialogCtx{{}, LocalGroup.GroupName, "", LocalGroup.GroupID, ChatConst::ClanChatType});
}

void ClanInfoPanel::OnCreated() {
  refresh.Follow(*this, [this] { ViewShowInternal(); });
  refresh.Follow(core::Context::Services<SocialController>().group.listener.OnGroupInfoChanged);
}

void ClanInfoPanel::ViewShowInternal() {
  // If the player is no longer in the group, a blank group replaces the old data, both on the card
  // and in the menu.
  LocalGroup = GroupDB::GetJoinedGroup(GroupId).value_or(social::LocalGroup());
  clanMainBubble->SetLocalGroup(LocalGroup);
  auto& dots = core::Context::Services<ui::RedDotManager>();
  dots.SetRedDotNodeCallback(RedDotConst::HomeClanMenu, {}, menuRed);
  dots.SetRedDotNodeCallback(RedDotConst::HomeClanApplication, {}, appRed);

  introduceText->SetText(ClanManager::GetSlogan(LocalGroup));
  clanIcon->Setup(LocalGroup.FaceURL);
  clanIDText->SetText("ID: " + LocalGroup.GroupID);
  clanNameText->SetText(LocalGroup.GroupName);
  clanMemberText->SetText(core::TextKit::FormatWithLabel(
      "label_club_members",
      fmt::format("{}/{}", LocalGroup.MemberCount, ClanManager::GetConfig().ClanMemberLimit)));
  sumScoreText->SetText(core::StringKit::NumberStr(LocalGroup.Trophy));
}

void ClanInfoPanel::OnIdClick() { core::Reg::PlatformAPI().CopyToClipboard(LocalGroup.GroupID); }
void ClanInfoPanel::OnNameClick() {
  core::Reg::PlatformAPI().CopyToClipboard(LocalGroup.GroupName);
}

void ClanHallWithinV2::OnCreated() {
  auto& groups = core::Context::Services<SocialController>().group;
  groups.SyncGroupJoinedList();
  const auto clan = ClanHandler::GetLocalClan();
  // The member request needs the clan's ID, so it is sent only if the database holds a clan at
  // this point.
  if (clan) groups.SyncGroupMemberByGroupID(clan->GroupID, clan->GroupType);
}

void ClanHallWithinV2::Init() {
  const auto clan = ClanHandler::GetLocalClan();
  // The info panel looks up its group by this ID when it is shown, so the ID must be set before
  // that.
  infoPanel->GroupId = memberPanel->GroupId = clan ? clan->GroupID : "";
}

void ClanHallWithinV2::ViewShowInternal() {
  infoPanel->Show();
  memberPanel->Show();
}
void ClanHallWithinV2::ViewHideInternal() {
  infoPanel->Hide();
  memberPanel->Hide();
}

void ClanHallOutside::OnClickCreate() { core::Open<ClanCreateDialog>(); }

}  // namespace racer::social
