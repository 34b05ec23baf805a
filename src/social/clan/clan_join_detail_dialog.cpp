/*
 * Shows a clan first from the data at hand and then from the server's answer. Show connects the
 * listeners, fills groupFull from the cache or the dialog context, and asks the server. The answer
 * replaces groupFull, from which UpdateView draws everything but the join button's state. A click
 * sends the join request, and the event for the joined group closes the dialog.
 */
#include "social/clan/clan_join_detail_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "engine/data/localisation.h"
#include "progression/unlock/unlock_check.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"
#include "social/groups/group_db.h"

namespace racer::social {

using engine::Bind;
using engine::Localise;

RACER_COMPONENT(ClanTabJoinDetailView);
RACER_COMPONENT(ClanJoinDetailDialog);

void ClanTabJoinDetailView::SetUp(const LocalGroup& group) {
  member->SetText(
      fmt::format("{}/{}", group.MemberCount, ClanManager::GetConfig().ClanMemberLimit));
  language->SetText(ClanManager::GetLanguageName(group.Lang));
  condition->SetText(ClanManager::GetVerifyText(group.NeedVerification));
  desc->SetText(ClanManager::GetSlogan(group));
}

void ClanJoinDetailDialog::Show() {
  Dialog::Show();
  auto& groups = core::Context::Services<SocialController>().group;
  // The listeners are connected before Ask runs at the end, so an answer cannot arrive without a
  // handler.
  groups.listener.OnGroupInfoReq += Bind<&ClanJoinDetailDialog::OnGroupInfoReq>(this);
  groups.listener.OnJoinedGroupAdded += Bind<&ClanJoinDetailDialog::OnJoinedGroupAdded>(this);
  refresh.Follow(*this, [this] { UpdateView(); });
  refresh.Follow(groups.listener.OnJoinedGroupAdded);
  refresh.Follow(groups.listener.OnJoinedGroupDeleted);

  const LocalGroup& group = dialogContext.Group;
  // Without a cached entry, the group passed in by the opener is used, so the first UpdateView
  // already has data.
  groupFull = GroupDB::LoadGroupInfoCache(group.GroupID).value_or(LocalGroupFull{group, {}});
  memberPanel->GroupId = group.GroupID;
  tabPanel->Init();
  tabPanel->Select(0);
  UpdateView();
  core::Bus().Subscribe(Bind<&ClanJoinDetailDialog::OnStateReceived>(this));
  Ask();
}

void ClanJoinDetailDialog::Ask() {
  core::Context::Services<SocialController>().group.GetGroupInfo(dialogContext.Group.GroupID);
}

void ClanJoinDetailDialog::UpdateView() {
  const LocalGroup& group = groupFull.LocalGroup;
  idText->SetText("ID: " + group.GroupID);
  // Joining or leaving any group runs this again, so the button follows the player's clan status
  // while the dialog is open.
  joinBtn->GetObject().SetActive(
      progression::UnlockCheck::ModelUnlock(net::ModuleType::WholeSocial) &&
      !ClanHandler::IsInClan());
  clanAvatar->Setup(group.FaceURL);
  nameText->SetText(group.GroupName);
  detailPanel->SetUp(group);
}

void ClanJoinDetailDialog::OnGroupInfoReq(const std::optional<LocalGroupFull>& group,
                                          const Group::Members&) {
  // The event can carry a failed request or another clan's data. Both are ignored, and the data on
  // screen stays.
  if (!group || group->LocalGroup.GroupID != dialogContext.Group.GroupID) return;
  groupFull = *group;
  UpdateView();
}

void ClanJoinDetailDialog::OnJoinedGroupAdded(const LocalGroup& group) {
  // Joining a different group only refreshes the view; the tip and the closing are for this clan.
  if (group.GroupID != dialogContext.Group.GroupID) return;
  core::TipsDialog::ShowDialog(Localise("tip_group_joined"));
  Close();
}

void ClanJoinDetailDialog::OnClickJoin() {
  const LocalGroup& group = groupFull.LocalGroup;
  const auto limit = static_cast<std::uint32_t>(ClanManager::GetConfig().ClanMemberLimit);
  // Uses the member count last received. With a limit of 50, a clan of 49 gets the request and a
  // clan of 50 shows the tip.
  if (group.MemberCount >= limit) {
    return core::TipsDialog::ShowDialog(Localise("label_club_full"));
  }
  core::Context::Services<SocialController>().group.JoinGroup(group.GroupID);
}

}  // namespace racer::social
