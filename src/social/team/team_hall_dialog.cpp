#include "social/team/team_hall_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/clan/clan_handler.h"
#include "social/friends/friend.h"
#include "social/groups/group_db.h"
#include "social/hub/hub_screens.h"
#include "social/team/team_handler.h"
#include "social/user/user_db.h"

namespace racer::social {

using core::Context;
using engine::Bind;
using engine::Localise;
using net::LoginHelper;

RACER_COMPONENT(TeamHallSelfMember);
RACER_COMPONENT(TeamHallSelfPanel);
RACER_COMPONENT(TeamHallRecMemberPanel);
RACER_COMPONENT(TeamHallRecTeamPanel);
RACER_COMPONENT(TeamHallSettingItem);
RACER_COMPONENT(TeamHallSettingPanel);
RACER_COMPONENT(TeamHallDialog);

namespace {

void ShowTip(std::string_view key) { core::TipsDialog::ShowDialog(Localise(key)); }

void OpenCard(const std::string& userId) {
  core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, userId});
}

}  // namespace

void TeamHallSelfMember::Setup(const std::string& userId, bool isLeader) {
  const net::LocalUser user = UserDB::GetUserInfo(userId);
  userHead->Setup(user);
  userName->Setup(user);
  userOnlineState->Setup(userId);
  crown->SetActive(isLeader);
}

void TeamHallSelfPanel::OnCreated() {
  auto& listener = Context::Services<SocialController>().group.listener;
  const auto groups = Bind<&TeamHallSelfPanel::OnGroupChanged>(this);
  const auto members = Bind<&TeamHallSelfPanel::OnMemberChanged>(this);
  listener.OnJoinedGroupAdded += groups;
  listener.OnJoinedGroupDeleted += groups;
  listener.OnGroupMemberAdded += members;
  listener.OnGroupMemberDeleted += members;
  listener.OnGroupMemberChanged += members;
}

void TeamHallSelfPanel::UpdateTeamView() {
  const auto team = TeamHandler::GetLocalTeam();
  modeNameText->SetText("PVP");
  teamIdText->GetObject().SetActive(team.has_value());
  if (team) teamIdText->SetText("Team ID: " + team->GroupID);
  createBtn->SetActive(!team);
  leaveBtn->SetActive(team.has_value());

  std::vector<std::string> userIds;
  for (const auto& member : TeamHandler::GetLocalTeamMembers()) userIds.push_back(member.UserID);
  if (userIds.empty()) userIds.push_back(LoginHelper::GetUserId());
  if (!memberPool) memberPool.emplace(teamMemberPrefab);
  const auto cells =
      memberPool->InstantiateAll(static_cast<int>(userIds.size()), *teamMemberParent);
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->Setup(userIds[i], team && team->OwnerUserID == userIds[i]);
  }
  teamInviteItem->SetSiblingIndex(static_cast<int>(teamMemberParent->GetChildren().size()) - 1);
  bubbleObj->HideTips();
  bubbleBindUser.clear();
}

void TeamHallSelfPanel::OnMemberClick(engine::Ref<TeamHallSelfMember> member) {
  const std::string userId = member->GetUserId();
  if (!LoginHelper::IsSelf(TeamHandler::GetOwnerId()) || LoginHelper::IsSelf(userId)) {
    return OpenCard(userId);
  }
  bubbleBindUser = userId;
  bubbleObj->ShowTips(member->GetBubblePoint());
}

void TeamHallSelfPanel::OnBubbleKickOutClick() {
  const auto team = TeamHandler::GetLocalTeam();
  if (team)
    Context::Services<SocialController>().group.KickGroupUser(team->GroupID, {bubbleBindUser});
  bubbleObj->HideTips();
}

void TeamHallSelfPanel::OnBubblePlayerInfoClick() {
  OpenCard(bubbleBindUser);
  bubbleObj->HideTips();
}

void TeamHallSelfPanel::OnCreateClick() {
  auto& groups = Context::Services<SocialController>().group;
  if (const auto team = TeamHandler::GetLocalTeam()) return groups.QuitGroup(team->GroupID);
  groups.CreateGroup(TeamHandler::MakeTeam());
}

void TeamHallSelfPanel::OnClickShare() {
  const auto team = TeamHandler::GetLocalTeam();
  if (!team) return ShowTip("pls_in_team");
  const auto clan = ClanHandler::GetLocalClan();
  if (!clan) return ShowTip("pls_in_clan");
  Context::Services<SocialController>().Integration.SendShareBattleTeamMessage(
      *team, clan->GroupID, ChatConst::ClanChatType);
  ShowTip("share_sucess");
}

void TeamHallRecMemberPanel::OnCreated() {
  container->bind = Bind<&TeamHallRecMemberPanel::ShowRow>(this);
  auto& friends = Context::Services<Friend>().listener;
  friends.OnFriendAdded += Bind<&TeamHallRecMemberPanel::OnFriendChanged>(this);
  friends.OnFriendDeleted += Bind<&TeamHallRecMemberPanel::OnFriendChanged>(this);
  auto& groups = Context::Services<SocialController>().group.listener;
  groups.OnJoinedGroupDeleted += Bind<&TeamHallRecMemberPanel::OnGroupDeleted>(this);
  groups.OnGroupMemberAdded += Bind<&TeamHallRecMemberPanel::OnMemberChanged>(this);
  groups.OnGroupMemberDeleted += Bind<&TeamHallRecMemberPanel::OnMemberChanged>(this);
  core::Bus().Subscribe(Bind<&TeamHallRecMemberPanel::OnStateUpdate>(this));
}

void TeamHallRecMemberPanel::Init() {
  const auto team = TeamHandler::GetLocalTeam();
  const auto& states = Context::Services<UserStateMgr>();
  userIds.clear();
  for (const LocalFriend& one : FriendDB::GetFriendList()) {
    const std::string& userId = one.FriendUserID;
    const bool isMember = team && GroupDB::IsGroupMember(team->GroupID, userId);
    if (states.GetUserState(userId) == UserStateType::OnLine && !isMember) {
      userIds.push_back(userId);
    }
  }
  recFriendGroup->SetActive(!userIds.empty());
  emptyPanel->SetActive(userIds.empty());
  container->SetCount(static_cast<int>(userIds.size()), true);
}

void TeamHallRecMemberPanel::ShowRow(engine::SceneObject& row, int index) {
  row.GetComponent<PlayerView>()->Setup(UserDB::GetUserInfo(userIds.at(index)));
}

void TeamHallRecMemberPanel::OnInviteClick(engine::Ref<PlayerView> player) {
  if (TeamHandler::InviteUserToGroup(player->GetViewModel().UserID)) ShowTip("team_invite");
}

void TeamHallRecMemberPanel::OnGroupDeleted(const LocalGroup& group) {
  if (group.Is(GroupType::Team)) Init();
}

void TeamHallRecMemberPanel::OnMemberChanged(const LocalGroupMember& member) {
  const auto team = TeamHandler::GetLocalTeam();
  if (team && team->GroupID == member.GroupID) Init();
}

void TeamHallRecMemberPanel::OnStateUpdate(const EventUserStateUpdate& update) {
  if (FriendDB::IsFriend(update.UserId)) Init();
}

engine::Event<const Group::Groups&>& TeamHallRecTeamPanel::GetRecommendEvent() const {
  return Context::Services<SocialController>().group.listener.OnGroupTeamRecommendResp;
}

std::string_view TeamHallRecTeamPanel::GetGroupRecommend() {
  Context::Services<SocialController>().group.GetTeamRecommend();
  return EventNameConst::GroupTeamRecommend;
}

void TeamHallRecTeamPanel::OnClickItem(const LocalGroup& group) {
  const auto team = TeamHandler::GetLocalTeam();
  if (team && team->MemberCount != 1) return ShowTip("team_application_fail_in_team");
  Context::Services<SocialController>().group.JoinGroup(group.GroupID);
}

void TeamHallSettingItem::UpdateSetting(const LocalGroup& team) {
  SettingValue = eventName == EventNameConst::GroupMuteSwitch     ? team.MuteSwitch
                 : eventName == EventNameConst::GroupInviteSwitch ? team.InviteSwitch
                                                                  : team.RecommendSwitch;
  enableMark->SetActive(SettingValue == Constant::SwitchOn);
}

void TeamHallSettingItem::Flip() {
  SettingValue = SettingValue == Constant::SwitchOn ? Constant::SwitchOff : Constant::SwitchOn;
  enableMark->SetActive(SettingValue == Constant::SwitchOn);
}

void TeamHallSettingPanel::OnCreated() {
  auto& listener = Context::Services<SocialController>().group.listener;
  listener.OnJoinedGroupAdded += Bind<&TeamHallSettingPanel::OnGroupChanged>(this);
  listener.OnJoinedGroupDeleted += Bind<&TeamHallSettingPanel::OnGroupChanged>(this);
  listener.OnGroupInfoChanged += Bind<&TeamHallSettingPanel::OnGroupInfoChanged>(this);
  core::Bus().Subscribe(Bind<&TeamHallSettingPanel::OnRefused>(this));
  core::Bus().Subscribe(Bind<&TeamHallSettingPanel::OnStateTold>(this));
  UpdateSettingBtn();
}

void TeamHallSettingPanel::UpdateSettingBtn() { settingBtn->SetActive(TeamHandler::IsInTeam()); }

void TeamHallSettingPanel::Show() {
  UpdateSettingItems();
  settingPanel->ShowTips(GetHeadPoint(*settingBtn->GetRect()));
}

void TeamHallSettingPanel::UpdateSettingItems() {
  const auto team = TeamHandler::GetLocalTeam();
  if (!team) return;
  for (auto* item : settingPanel->GetComponentsInChildren<TeamHallSettingItem>()) {
    item->UpdateSetting(*team);
  }
}

void TeamHallSettingPanel::OnClickEvent(engine::Ref<TeamHallSettingItem> item) {
  const auto team = TeamHandler::GetLocalTeam();
  if (!team || !LoginHelper::IsSelf(team->OwnerUserID)) return ShowTip("insufficient_permissions");
  item->Flip();
  Context::Services<SocialController>().group.GroupSwitch(team->GroupID, item->GetValue(),
                                                          item->GetEventName());
}

void TeamHallSettingPanel::OnGroupChanged(const LocalGroup&) {
  UpdateSettingBtn();
  if (!settingPanel->IsShowing()) return;
  if (TeamHandler::IsInTeam()) return UpdateSettingItems();
  settingPanel->HideTips();
  ShowTip("pls_in_team");
}

void TeamHallDialog::Show() {
  Dialog::Show();
  selfPanel->UpdateTeamView();
  tabHub->Init();
  tabHub->Select(0);
}

}  // namespace racer::social
