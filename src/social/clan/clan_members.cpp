/*
 * Fills lists of clan members for two panels: one shows a clan the player has joined and offers a
 * menu on its rows, the other shows a clan by ID from cached data or from an event that brings the
 * data later. Both hand members and a role table to ShowMembers, which stores them and sets the
 * row count; ShowRow then fills a row by index and finds its role through RoleLevel. When a member
 * is added, deleted or changed, the refresh set up in OnCreated runs the derived panel's
 * ViewShowInternal again.
 */
#include "social/clan/clan_members.h"

#include "core/kits/string_kit.h"
#include "core/kits/text_kit.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_member_operate.h"
#include "social/groups/group_db.h"
#include "social/hub/hub_screens.h"
#include "social/user/user_db.h"
#include "ui/widgets/face.h"

namespace racer::social {

using engine::Bind;
using net::LoginHelper;

RACER_COMPONENT(ClanMemberItem);
RACER_COMPONENT(ClanMemberBubble);
RACER_COMPONENT(ClanMemberPanel);
RACER_COMPONENT(ClanMemberViewPanel);

void ClanMemberItem::Setup(const LocalGroupMember& member,
                           const std::optional<LocalGroupRole>& role) {
  content->Setup(UserDB::GetUserInfo(member.UserID));
  ground->SetStyle(LoginHelper::IsSelf(member.UserID) ? "rowOwn" : "row");
  const net::LocalUserEx extended = UserDBCache::GetUserInfoEx(member.UserID);
  trophyText->SetText(core::StringKit::NumberStr(extended.PvpScore));
  stage->Setup(extended.PvpStage);
  const std::string name = GroupRoleUtil::GetRoleName(role);
  roleText->SetText(name);
  roleTag->SetActive(!name.empty());
  // The face follows RoleLevel and not the role's name, so a renamed manager role stays "sky". A
  // level that equals none of the three constants gets "grape".
  ui::ApplyFace(*roleTag, member.RoleLevel == GroupRole::GroupOwner     ? "sun"
                          : member.RoleLevel == GroupRole::GroupManager ? "sky"
                          : member.RoleLevel == GroupRole::GroupMember  ? "stone"
                                                                        : "grape");
}

void ClanMemberList::OnCreated() {
  memberParent->bind = Bind<&ClanMemberList::ShowRow>(this);
  auto& listener = core::Context::Services<SocialController>().group.listener;
  // This call sets the action, and the following ones add the events that trigger it.
  // ViewShowInternal is virtual, so the lambda runs the version of the derived panel.
  refresh.Follow(*this, [this] { ViewShowInternal(); });
  refresh.Follow(listener.OnGroupMemberAdded);
  refresh.Follow(listener.OnGroupMemberDeleted);
  refresh.Follow(listener.OnGroupMemberChanged);
}

void ClanMemberList::ShowMembers(std::vector<LocalGroupMember> list,
                                 std::map<std::int32_t, LocalGroupRole> dict) {
  // Both containers are replaced before the count is set, because ShowRow reads them when a row is
  // bound.
  members = std::move(list);
  roles = std::move(dict);
  memberParent->SetCount(GetMemberCount(), true);
}

void ClanMemberList::ShowRow(engine::SceneObject& row, int index) {
  const LocalGroupMember& member = members.at(index);
  // A member's RoleLevel may have no entry in the table. The row then gets nullopt instead of a
  // role.
  const auto* const role = engine::FindValue(roles, member.RoleLevel);
  row.Require<ClanMemberItem>().Setup(member, role ? std::optional(*role) : std::nullopt);
}

void ClanMemberPanel::ViewShowInternal() {
  ShowMembers(GroupDB::GetGroupMemberListByGroupID(GroupId), GroupDB::GetGroupRoleDict(GroupId));
  // An open menu is checked against the fresh data too, so it closes when its member has left and
  // its buttons follow the player's current rights.
  if (memberBubble->IsShowing()) memberBubble->SetView();
}

void ClanMemberPanel::OnClickBubbleEvent(engine::Ref<ClanMemberItem> item) {
  const auto group = GroupDB::GetJoinedGroup(GroupId);
  if (!group || LoginHelper::IsSelf(item->GetUser().UserID)) return item->OnClickEvent();
  memberBubble->SetData(item->GetHead(), *group, item->GetUser());
}

void ClanMemberBubble::SetData(const engine::RectTransform& head, const LocalGroup& group,
                               const net::LocalUser& user) {
  // SetView reads both fields, so they are stored first. The user is a copy, which keeps the
  // button handlers on the same member even if the row is later bound to another one.
  groupId = group.GroupID;
  PlayerViewModel = user;
  SetView();
  ShowTipsBelow(head);
}

void ClanMemberBubble::SetView() {
  const auto group = GroupDB::GetJoinedGroup(groupId);
  if (!group || !GroupDB::IsGroupMember(groupId, PlayerViewModel.UserID)) return HideTips();
  // The rights are those of the logged-in player, not of the member in the menu.
  const auto role = ClanHandler::GetMemberRoleData(LoginHelper::GetUserId());
  transferBtn->SetActive(LoginHelper::IsSelf(group->OwnerUserID));
  kickOutBtn->SetActive(role && GroupRoleUtil::QueryPermission(*role, GroupRolePerm::GroupKick));
}

void ClanMemberBubble::OnPlayerInfoClick() {
  HideTips();
  core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, PlayerViewModel.UserID});
}
void ClanMemberBubble::OnTransferClick() {
  HideTips();
  ClanMemberOperate::ShowTransferDialog(groupId, PlayerViewModel);
}
void ClanMemberBubble::OnKickOutClick() {
  HideTips();
  ClanMemberOperate::ShowKickOutDialog(groupId, PlayerViewModel);
}

// The answer may arrive while another tab is open.
void ClanMemberViewPanel::OnCreated() {
  ClanMemberList::OnCreated();
  core::Context::Services<SocialController>().group.listener.OnGroupInfoReq +=
      Bind<&ClanMemberViewPanel::OnGroupInfoReq>(this);
}

void ClanMemberViewPanel::ViewShowInternal() {
  const auto group = GroupDB::LoadGroupInfoCache(GroupId);
  const Group::Members members = GroupDB::LoadGroupMemberInfoCache(GroupId);
  // If the group or its members are missing, nothing is drawn here and OnGroupInfoReq fills the
  // panel.
  if (group && !members.empty()) UpdateMemberPanel(*group, members);
}

void ClanMemberViewPanel::OnGroupInfoReq(const std::optional<LocalGroupFull>& group,
                                         const Group::Members& members) {
  if (group && group->LocalGroup.GroupID == GroupId) UpdateMemberPanel(*group, members);
  if (!group) loadingPanel->SetActive(false);  // there is no such clan
}

void ClanMemberViewPanel::UpdateMemberPanel(const LocalGroupFull& group,
                                            const Group::Members& members) {
  std::map<std::int32_t, LocalGroupRole> roles;
  for (const LocalGroupRole& role : group.GroupRoleList) roles[role.RoleId] = role;
  ShowMembers(GroupRoleUtil::SortMembers(members), std::move(roles));
  memberNum->GetObject().SetActive(true);
  // The count comes from the stored list, so this has to follow ShowMembers.
  memberNum->SetText(
      core::TextKit::FormatWithLabel("label_club_member", std::to_string(GetMemberCount())));
  loadingPanel->SetActive(false);
}

}  // namespace racer::social
