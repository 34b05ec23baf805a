#include "core/dialog/samples.h"
#include "engine/scene/scene.h"
#include "home/lobby/home_ui.h"
#include "net/push/receive_push.h"
#include "social/base/social_helper.h"
#include "social/chat/chat_const.h"
#include "social/clan/clan_avatar_select_dialog.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_role_dialog.h"
#include "social/clan/clan_screens.h"
#include "social/clan/clan_setting_dialog.h"
#include "social/groups/group_db.h"
#include "social/hub/home_tab_social_dialog.h"
#include "social/team/team_hall_dialog.h"
#include "social/team/team_screens.h"

namespace racer::social {
namespace {

struct Person {
  const char *userId, *name;
  int face, trophies, stage, role;
};
constexpr Person People[] = {{"200060", "Juniper", 202, 2905, 12, 1},
                             {"200028", "小林はるか", 1402, 2310, 11, 50},
                             {"200041", "Alexandra Torres", 2502, 1988, 8, 101},
                             {"200012", "Олександр", 502, 1460, 7, 99},
                             {"200013", "민서", 2202, 1105, 6, 99},
                             {"200014", "Bartholomew Finn", 1602, 980, 6, 99},
                             {"200015", "Zoë", 402, 905, 5, 99}};

std::string DescribeMember(const std::string& groupId, const Person& person) {
  return fmt::format(
      R"({{"groupID": "{}", "roleLevel": {}, "userInfo": {{"userID": "{}", "nickname": "{}",
        "faceURL": "local://avatar_animal_{}", "pvpScore": {}, "pvpStage": {}, "exp": 400}}}})",
      groupId, person.role, person.userId, person.name, person.face, person.trophies, person.stage);
}

std::string DescribeSelf(const std::string& groupId, int role) {
  const std::string userId = SocialHelper::UserId();
  return DescribeMember(groupId, {userId.c_str(), "Noor", 1302, 1240, 7, role});
}

constexpr const char* Clan = R"("groupID": "800102", "groupName": "Sunny Steps", "groupType": 2,
    "introduction": "Race every day, cheer for everyone!", "faceURL": "local://avatar_animal_102",
    "memberCount": 8, "needVerification": 1, "lang": "en", "trophy": 21521, "rank": 2,
    "groupRole": {"roleInfo": [{"roleId": 1, "rolePower": 15, "notEditable": 1},
      {"roleId": 50, "roleName": "Deputy", "rolePower": 11},
      {"roleId": 101, "roleName": "Coach", "rolePower": 4}, {"roleId": 99, "notEditable": 1}]})";
constexpr const char* Team = R"("groupID": "700118", "groupType": 1, "memberCount": 3,
    "groupName": "Noor's Team", "inviteSwitch": 1, "recommendSwitch": 1)";

std::string DescribeGroup(const char* info, const std::string& owner, const std::string& members) {
  return fmt::format(R"({{"groupInfo": {{{}, "ownerUserID": "{}"}}, "memberList": [{}]}})", info,
                     owner, members);
}

std::string DescribeClan(int ownRole) {
  std::string members = DescribeSelf("800102", ownRole);
  for (const Person& person : People) {
    if (person.role == ownRole && ownRole == GroupRole::GroupOwner) continue;
    members += "," + DescribeMember("800102", person);
  }
  return DescribeGroup(Clan, ownRole == GroupRole::GroupOwner ? SocialHelper::UserId() : "200060",
                       members);
}

std::string DescribeTeam() {
  return DescribeGroup(Team, SocialHelper::UserId(),
                       DescribeSelf("700118", 1) + "," + DescribeMember("700118", People[0]) + "," +
                           DescribeMember("700118", People[5]));
}

// The server's own word about the new player comes first.
void Join(const std::string& groups) {
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"501": 900}})");
  std::string requests;
  for (const auto& [userId, name, face] : {std::tuple("20", "陈思远", 902),
                                           {"21", "Rosalind", 602},
                                           {"22", "Максимилиан Крюк", 1802},
                                           {"23", "Ayşe Yılmaz", 1902}}) {
    requests += fmt::format(
        R"({}{{"groupInfo": {{"groupID": "800102", "groupType": 2}}, "userInfo": {{"userID": "{}",
          "nickname": "{}", "faceURL": "local://avatar_animal_{}"}}}})",
        requests.empty() ? "" : ",", userId, name, face);
  }
  net::ReceivePush(
      "topic.group.sync",
      fmt::format(R"({{"groupList": [{}], "groupManageRequestList": [{}]}})", groups, requests));
}

void MeetFriends() {
  net::ReceivePush("topic.friend.sync", R"({"friendInfoList": [
    {"friendUser": {"userID": "11", "nickname": "김민준", "faceURL": "local://avatar_animal_2202", "pvpScore": 2870, "pvpStage": 12}},
    {"friendUser": {"userID": "12", "nickname": "Маргарита", "faceURL": "local://avatar_animal_1802", "pvpScore": 1610, "pvpStage": 10}},
    {"friendUser": {"userID": "13", "nickname": "João Carlos Melo", "faceURL": "local://avatar_animal_1302", "pvpScore": 402, "pvpStage": 5}},
    {"friendUser": {"userID": "15", "nickname": "Ivy", "faceURL": "local://avatar_animal_602", "pvpScore": 61, "pvpStage": 2}}]})");
  net::ReceivePush("user.status.boot.sync", R"({"userWatchlist": [
    {"userID": "11", "onlineStatus": 1}, {"userID": "12"}, {"userID": "13", "onlineStatus": 1},
    {"userID": "15", "onlineStatus": 1}]})");
}

void OpenHub() { home::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::WholeSocial); }
template <class T>
T* FindView() {
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    if (T* const view = root->GetComponentInChildren<T>()) return view;
  }
  return nullptr;
}
void OpenHub(SocialTabType tab) {
  OpenHub();
  FindView<HomeTabSocialDialog>()->SelectTab(tab);
}

// What somebody does when the view has been there for a moment.
template <class T>
void Later(void (*action)(T& view)) {
  constexpr float Moment = 0.5f;
  DelayedCall(engine::Scene::Instance().GetRoots().front()->GetTransform(), Moment, [action] {
    if (T* const view = FindView<T>()) action(*view);
  });
}

RACER_SAMPLE(HomeTabSocialDialog) { OpenHub(); }
// The hall asks the server for the clan, so the player has to be in one.
RACER_SAMPLE(HomeTabSocialDialog, Member) {
  if (!ClanHandler::IsInClan()) SocialController::Get<Group>().JoinGroup("800103");
  OpenHub();
}
RACER_SAMPLE(HomeTabSocialDialog, Menu) {
  pb::GroupInfo clan;
  clan.set_groupname("Mud Larks");
  clan.set_grouptype(2);
  clan.set_faceurl(ClanManager::GetConfig().ClanAvatar.front().Avatar);
  if (!ClanHandler::IsInClan()) SocialController::Get<Group>().CreateGroup(clan);
  OpenHub();
  Later<ClanMainBubble>([](ClanMainBubble& menu) { menu.OnClickBubble(); });
}
RACER_SAMPLE(HomeTabSocialDialog, Friends) { OpenHub(SocialTabType::FriendsPage); }
RACER_SAMPLE(HomeTabSocialDialog, Chats) { OpenHub(SocialTabType::ChatPanel); }

LocalGroup GetClan() { return ClanHandler::GetLocalClan().value(); }

RACER_SAMPLE(ClanCreateDialog) { core::Open<ClanCreateDialog>(); }
RACER_SAMPLE(ClanSearchDialog) { core::Open<ClanSearchDialog>(); }
RACER_SAMPLE(ClanAvatarSelectDialog) {
  ClanAvatarSelectDialog::ShowDialog(ClanManager::GetConfig().ClanAvatar.at(1).Avatar, {});
}
RACER_SAMPLE(ClanJoinDetailDialog) {
  LocalGroup clan;
  clan.GroupID = "800104";
  clan.GroupName = "Pond Patrol";
  clan.FaceURL = "local://avatar_animal_1602";
  clan.Introduction = "Hop in!";
  clan.Lang = "en";
  clan.MemberCount = 4;
  core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, clan});
}
RACER_SAMPLE(ClanSettingDialog) {
  Join(DescribeClan(GroupRole::GroupOwner));
  core::Open<ClanSettingDialog>(ClanSettingCtx{{}, GetClan()});
}
RACER_SAMPLE(ClanSettingDialog, Rules) {
  Join(DescribeClan(GroupRole::GroupOwner));
  core::Open<ClanSettingDialog>(ClanSettingCtx{{}, GetClan()});
  Later<ClanSettingDialog>([](ClanSettingDialog& dialog) { dialog.OnSelectVerification(); });
}
RACER_SAMPLE(ClanApplicationDialog) {
  Join(DescribeClan(GroupRole::GroupOwner));
  core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, GetClan().GroupID});
}
RACER_SAMPLE(ClanApplicationDialog, Empty) {
  Join(DescribeTeam());
  core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, "700118"});
}
RACER_SAMPLE(ClanRoleDialog) {
  Join(DescribeClan(GroupRole::GroupOwner));
  core::Open<ClanRoleDialog>();
  core::FindOpen<ClanRoleDialog>()->GetComponentInChildren<engine::Dropdown>()->SetValue(2);
}
RACER_SAMPLE(ClanRoleGrandDialog) {
  Join(DescribeClan(GroupRole::GroupOwner));
  core::Open<ClanRoleGrandDialog>(ClanRoleGrandDialogContext{
      {}, GroupDB::GetGroupMemberInfo(GetClan().GroupID, "200041").value()});
}
RACER_SAMPLE(EditorNameDialog) {
  core::Open<EditorNameDialog>(
      EditorNameContext{{}, "Role", "A name has 2 to 16 letters.", "Coach", {}, {}});
}

RACER_SAMPLE(TeamHallDialog) {
  MeetFriends();
  Join(DescribeTeam());
  core::Open<TeamHallDialog>();
}
RACER_SAMPLE(TeamHallDialog, Alone) { core::Open<TeamHallDialog>(); }
RACER_SAMPLE(TeamHallDialog, Member) {
  Join(DescribeTeam());
  core::Open<TeamHallDialog>();
  Later<TeamHallSelfPanel>([](TeamHallSelfPanel& panel) {
    panel.OnMemberClick(panel.GetComponentsInChildren<TeamHallSelfMember>().at(1));
  });
}
RACER_SAMPLE(TeamHallDialog, Rules) {
  Join(DescribeTeam());
  core::Open<TeamHallDialog>();
  core::FindOpen<TeamHallDialog>()->GetComponentInChildren<ui::TabButtonHub>()->Select(1);
  Later<TeamHallSettingPanel>([](TeamHallSettingPanel& panel) { panel.Show(); });
}
RACER_SAMPLE(TeamPreviewDialog) {
  Join(DescribeTeam());
  core::Open<TeamPreviewDialog>();
}
RACER_SAMPLE(TeamPreviewDialog, Empty) { core::Open<TeamPreviewDialog>(); }
RACER_SAMPLE(GroupApplicationDialog) {
  Join(DescribeClan(GroupRole::GroupOwner));
  core::Open<GroupApplicationDialog>(GroupApplicationDialogCtx{{}, GetClan().GroupID});
}

}  // namespace
}  // namespace racer::social
