/*
 * Runs the team hall: the player's own team, online friends to invite, recommended teams and the
 * team's switches. The team and settings panels read the local team again whenever they redraw,
 * and the events that they follow trigger this. Clicks send requests through TeamHandler or the
 * social services. Leaving, sharing and flipping a switch also place an order, which pairs the
 * request with a check on the local database that tells when it has taken effect.
 */
#include "social/team/team_hall_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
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
  auto& groups = Context::Services<SocialController>().group.listener;
  // This callback also serves the events that are added below.
  refresh.Follow(*this, [this] { UpdateTeamView(); });
  refresh.Follow(groups.OnJoinedGroupAdded);
  refresh.Follow(groups.OnJoinedGroupDeleted);
  refresh.Follow(groups.OnGroupMemberAdded);
  refresh.Follow(groups.OnGroupMemberDeleted);
  refresh.Follow(groups.OnGroupMemberChanged);
}

void TeamHallSelfPanel::UpdateTeamView() {
  const auto team = TeamHandler::GetLocalTeam();
  modeNameText->SetText("PVP");
  teamIdText->GetObject().SetActive(team.has_value());
  if (team) teamIdText->SetText("Team ID: " + team->GroupID);
  createBtn->SetActive(!team);
  leaveBtn->SetActive(team.has_value());

  // Empties the list and keeps the old one, which the check at the end compares by members and
  // order.
  const std::vector<std::string> before = std::exchange(userIds, {});
  for (const auto& member : TeamHandler::GetLocalTeamMembers()) userIds.push_back(member.UserID);
  // Without team members the player is shown alone, so there is at least one cell.
  if (userIds.empty()) userIds.push_back(LoginHelper::GetUserId());
  if (!memberPool) memberPool.emplace(teamMemberPrefab);
  const auto cells =
      memberPool->InstantiateAll(static_cast<int>(userIds.size()), *teamMemberParent);
  for (std::size_t i = 0; i < cells.size(); ++i) {
    cells[i]->Setup(userIds[i], team && team->OwnerUserID == userIds[i]);
  }
  // The last index puts the invite item behind the member cells: with 4 children, that is 3.
  teamInviteItem->SetSiblingIndex(static_cast<int>(teamMemberParent->GetChildren().size()) - 1);
  // Hides the bubble if the player is not the leader, who alone may use it, or if the member at
  // which it points may have moved.
  const bool isLeader = team && LoginHelper::IsSelf(team->OwnerUserID);
  if (!isLeader || userIds != before) bubbleObj->HideTips();
}

// The bubble opens only for the leader, and only on another member. Any other click opens the
// member's card.
void TeamHallSelfPanel::OnMemberClick(engine::Ref<TeamHallSelfMember> member) {
  const std::string userId = member->GetUserId();
  if (!LoginHelper::IsSelf(TeamHandler::GetOwnerId()) || LoginHelper::IsSelf(userId)) {
    return OpenCard(userId);
  }
  // Remembered for the bubble's buttons, which are clicked later and get no member themselves.
  bubbleBindUser = userId;
  bubbleObj->ShowTipsBelow(member->GetHead());
}

void TeamHallSelfPanel::OnBubbleKickOutClick() {
  bubbleObj->HideTips();
  // Read again, because the team may have gone while the bubble was open.
  const auto team = TeamHandler::GetLocalTeam();
  if (!team) return;
  Context::Services<SocialController>().group.KickGroupUser(team->GroupID, {bubbleBindUser});
}

void TeamHallSelfPanel::OnBubblePlayerInfoClick() {
  OpenCard(bubbleBindUser);
  bubbleObj->HideTips();
}

// Does one of two things: without a team it founds one, otherwise it leaves the current one.
void TeamHallSelfPanel::OnCreateClick() {
  auto& social = Context::Services<SocialController>();
  const auto team = TeamHandler::GetLocalTeam();
  if (!team) return social.TeamInviteHandler.Found();
  // Leaving is complete when the joined group is no longer in the database. The check holds its
  // own copy of the group's ID, because it can run after this method has returned.
  leaving.Order(
      *this, EventNameConst::GroupQuit, [&] { return social.group.QuitGroup(team->GroupID); },
      net::DB::Watch([id = team->GroupID] { return !GroupDB::GetJoinedGroup(id); }));
}

// Needs a team to share and a clan to share it with, and shows a tip for the first that is
// lacking.
void TeamHallSelfPanel::OnClickShare() {
  const auto team = TeamHandler::GetLocalTeam();
  if (!team) return ShowTip("pls_in_team");
  const auto clan = ClanHandler::GetLocalClan();
  if (!clan) return ShowTip("pls_in_clan");
  // The send call yields this value only when the order runs it, and the check needs it later.
  // Both lambdas therefore share it through a pointer that outlives this method.
  const auto card = std::make_shared<std::string>();
  sharing.Order(
      *this, EventNameConst::ChatSend,
      [&] {
        *card = Context::Services<SocialController>().Integration.SendShareBattleTeamMessage(
            *team, clan->GroupID, ChatConst::ClanChatType);
        // Tells the order whether the message is on its way.
        return ChatDbUtil::GetStatus(*card) == ChatConst::MsgStatusSending;
      },
      net::DB::Watch(
          [card] { return ChatDbUtil::GetStatus(*card) == ChatConst::MsgStatusSendSuccess; }),
      [](bool isDone) {
        if (isDone) ShowTip("share_sucess");
      });
}

void TeamHallRecMemberPanel::OnCreated() {
  container->bind = Bind<&TeamHallRecMemberPanel::ShowRow>(this);
  auto& friends = Context::Services<Friend>().listener;
  auto& groups = Context::Services<SocialController>().group.listener;
  // A friend who comes online or goes offline enters or leaves the list, so state updates rebuild
  // it too.
  refresh.Follow<EventUserStateUpdate>(*this, [this] { Init(); });
  refresh.Follow(friends.OnFriendAdded);
  refresh.Follow(friends.OnFriendDeleted);
  refresh.Follow(groups.OnJoinedGroupDeleted);
  refresh.Follow(groups.OnGroupMemberAdded);
  refresh.Follow(groups.OnGroupMemberDeleted);
}

// Lists the friends who are online and not yet in the team. Without a team, being online is
// enough. A friend whose state is unknown is left out.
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
  // Comes after userIds is complete, because ShowRow looks up each row in it by index.
  container->SetCount(static_cast<int>(userIds.size()), true);
}

void TeamHallRecMemberPanel::ShowRow(engine::SceneObject& row, int index) {
  row.Require<PlayerView>().Setup(UserDB::GetUserInfo(userIds.at(index)));
}

void TeamHallRecMemberPanel::OnInviteClick(engine::Ref<PlayerView> player) {
  TeamHandler::InviteUserToGroup(player->GetViewModel().UserID);
}

engine::Event<const Group::Groups&>& TeamHallRecTeamPanel::GetRecommendEvent() const {
  return Context::Services<SocialController>().group.listener.OnGroupTeamRecommendResp;
}

std::string_view TeamHallRecTeamPanel::GetGroupRecommend() {
  Context::Services<SocialController>().group.GetTeamRecommend();
  return EventNameConst::GroupTeamRecommend;
}

void TeamHallRecTeamPanel::OnClickItem(const LocalGroup& group) {
  TeamHandler::Join(group.GroupID);
}

// The item's eventName selects the switch that it shows. A name other than the first two falls
// through to RecommendSwitch.
std::int32_t TeamHallSettingItem::GetValue(const LocalGroup& team) const {
  return eventName == EventNameConst::GroupMuteSwitch     ? team.MuteSwitch
         : eventName == EventNameConst::GroupInviteSwitch ? team.InviteSwitch
                                                          : team.RecommendSwitch;
}

void TeamHallSettingItem::SetView() { enableMark->SetActive(SettingValue == Constant::SwitchOn); }

void TeamHallSettingItem::UpdateSetting(const LocalGroup& team) {
  // Keeps the value that the player has just chosen. Otherwise a refresh before the server's
  // answer would briefly bring back the old one.
  if (ruling.IsUnderWay()) return;
  SettingValue = GetValue(team);
  SetView();
}

// Shows the new value before the server has confirmed it. When a switch goes from off to on, the
// mark appears as soon as the request is made, and the check waits until the stored team has the
// switch on. The last callback then calls UpdateSetting with the stored team, whatever the
// outcome, so that the display follows the database again.
void TeamHallSettingItem::Flip(const LocalGroup& team) {
  const std::int32_t wanted =
      SettingValue == Constant::SwitchOn ? Constant::SwitchOff : Constant::SwitchOn;
  const bool isAsked = ruling.Order(
      *this, eventName,
      [&] {
        return Context::Services<SocialController>().group.GroupSwitch(team.GroupID, wanted,
                                                                       eventName);
      },
      net::DB::Watch([this, wanted] {
        // Looks up the team each time, as the one passed to Flip is only a snapshot. If the team
        // has gone, the change does not count as done.
        const auto now = TeamHandler::GetLocalTeam();
        return now && GetValue(*now) == wanted;
      }),
      [this](bool) {
        if (const auto now = TeamHandler::GetLocalTeam()) UpdateSetting(*now);
      });
  // If no request was made, the old value stays on display.
  if (!isAsked) return;
  SettingValue = wanted;
  SetView();
}

void TeamHallSettingPanel::OnCreated() {
  auto& groups = Context::Services<SocialController>().group.listener;
  refresh.Follow(*this, [this] { SetView(); });
  refresh.Follow(groups.OnJoinedGroupAdded);
  refresh.Follow(groups.OnJoinedGroupDeleted);
  refresh.Follow(groups.OnGroupInfoChanged);
  // The events report only later changes, so the current state is drawn here.
  SetView();
}

void TeamHallSettingPanel::Show() {
  // Brings the button and the items up to date before the panel appears.
  SetView();
  settingPanel->ShowTipsBelow(*settingBtn->GetRect());
}

void TeamHallSettingPanel::UpdateSettingBtn() { settingBtn->SetActive(TeamHandler::IsInTeam()); }

void TeamHallSettingPanel::SetView() {
  UpdateSettingBtn();
  const auto team = TeamHandler::GetLocalTeam();
  if (team) return UpdateSettingItems(*team);
  // The tip is meant for a player whose team goes away while the panel is open. If it is closed,
  // only the button is updated.
  if (!settingPanel->IsShowing()) return;
  settingPanel->HideTips();
  ShowTip("pls_in_team");
}

void TeamHallSettingPanel::UpdateSettingItems(const LocalGroup& team) {
  for (auto* item : settingPanel->GetComponentsInChildren<TeamHallSettingItem>()) {
    item->UpdateSetting(team);
  }
}

// Only the leader can flip a switch. The team is read at the time of the click, since the leader
// may have changed after the panel was drawn.
void TeamHallSettingPanel::OnClickEvent(engine::Ref<TeamHallSettingItem> item) {
  const auto team = TeamHandler::GetLocalTeam();
  if (!team || !LoginHelper::IsSelf(team->OwnerUserID)) return ShowTip("insufficient_permissions");
  item->Flip(*team);
}

void TeamHallDialog::ShowInvitation() {
  // Skipped while another dialog is on top, so that an invitation does not interrupt it.
  if (GetTop() == this) {
    Context::Services<SocialController>().TeamInviteHandler.TryShowNotification();
  }
}

void TeamHallDialog::Show() {
  Dialog::Show();
  refresh.Follow<core::AdvertiseShowNext>(*this, [this] { ShowInvitation(); });
  selfPanel->UpdateTeamView();
  // The tabs are set up before the first one is selected.
  tabHub->Init();
  tabHub->Select(0);
}

}  // namespace racer::social
