#include "core/dialog/samples.h"
#include "home/lobby/home_ui.h"
#include "net/push/push_msg_controller.h"
#include "proto/event_catalogue.h"
#include "proto/message_json.h"
#include "social/clan/clan_handler.h"
#include "social/groups/group.h"
#include "social/groups/group_samples.h"
#include "social/hub/home_tab_social_dialog.h"
#include "social/hub/hub_screens.h"
#include "social/user/user_db.h"

namespace racer::social {
namespace {

void Push(std::string_view event, std::string_view json) {
  const auto message = NewMessage(FindMainEvent(event)->push.value());
  FromJson(json, *message);
  pb::GeneralMsgData record;
  record.set_event(std::string(event));
  record.set_data(message->SerializeAsString());
  net::PushMsgController::Instance().HandlePushMsg(record);
}

constexpr std::string_view Friends = R"("friendInfoList": [
  {"friendUser": {"userID": "200008", "nickname": "Alexandra Torres", "faceURL": "local://avatar_animal_2502",
    "pvpScore": 988, "pvpStage": 8, "exp": 900, "Ext": "{\"PraiseNum\":86}"}},
  {"friendUser": {"userID": "11", "nickname": "김민준", "faceURL": "local://avatar_animal_2202", "pvpScore": 2870, "pvpStage": 12}},
  {"friendUser": {"userID": "12", "nickname": "Маргарита", "faceURL": "local://avatar_animal_1802", "pvpScore": 1610, "pvpStage": 10}},
  {"friendUser": {"userID": "13", "nickname": "João Carlos Melo", "faceURL": "local://avatar_animal_1302", "pvpScore": 402, "pvpStage": 5}},
  {"friendUser": {"userID": "14", "nickname": "陈思远", "faceURL": "local://avatar_animal_902", "pvpScore": 5210, "pvpStage": 15}},
  {"friendUser": {"userID": "15", "nickname": "Ivy", "faceURL": "local://avatar_animal_602", "pvpScore": 61, "pvpStage": 2}}])";
constexpr std::string_view Requests = R"("friendpManageRequestList": [
  {"fromUserID": "20", "fromNickname": "陈思远", "fromFaceURL": "local://avatar_animal_902"},
  {"fromUserID": "21", "fromNickname": "Rosalind", "fromFaceURL": "local://avatar_animal_602"},
  {"fromUserID": "200025", "fromNickname": "Максимилиан Крюк", "fromFaceURL": "local://avatar_animal_1802"},
  {"fromUserID": "23", "fromNickname": "Ayşe Yılmaz", "fromFaceURL": "local://avatar_animal_1902"},
  {"fromUserID": "24", "fromNickname": "สมชาย", "fromFaceURL": "local://avatar_animal_402"}])";
constexpr std::string_view States = R"({"userWatchlist": [
  {"userID": "200008", "onlineStatus": 1}, {"userID": "11", "onlineStatus": 1}, {"userID": "12"},
  {"userID": "13"}, {"userID": "14", "onlineStatus": 1}, {"userID": "15"}, {"userID": "21", "onlineStatus": 1}]})";

void MeetPeople() {
  Push("game.item.sync", R"({"currencyBalance": {"501": 900}})");  // far enough for friends
  Push("topic.friend.sync", fmt::format("{{{}, {}}}", Friends, Requests));
  Push("user.status.boot.sync", States);
}

void ShowCard(std::string userId) {
  MeetPeople();
  core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, std::move(userId)});
}

RACER_SAMPLE(PlayerInfoDialog) { ShowCard("200008"); }
RACER_SAMPLE(PlayerInfoDialog, Stranger) { ShowCard("200025"); }
RACER_SAMPLE(PlayerInfoDialog, Self) { ShowCard(UserDB::GetSelfUserInfo()->UserID); }

RACER_SAMPLE(FriendApplicationDialog) {
  MeetPeople();
  core::Open<FriendApplicationDialog>();
}
RACER_SAMPLE(FriendApplicationDialog, Empty) { core::Open<FriendApplicationDialog>(); }

void OpenHub() { home::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::WholeSocial); }
void OpenHub(SocialTabType tab) {
  OpenHub();
  FindView<HomeTabSocialDialog>()->SelectTab(tab);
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

}  // namespace
}  // namespace racer::social
