/*
 * Fills the client with made-up people, requests and messages, and opens the social screens in
 * states that are hard to reach by hand. The data goes through net::ReceivePush, so it takes the
 * same path as a push from the server. Most samples of the hub go through OpenHub, and those that
 * need a particular tab select it after the home has shown the module. Steps that depend on a
 * panel inside the hub are handed to core::Later. The clan samples differ in that they join or
 * create a group through the real controller.
 */
#include "core/dialog/samples.h"
#include "net/push/receive_push.h"
#include "proto/message_json.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/base/social_helper.h"
#include "social/chat/chat_const.h"
#include "social/chat/conversation_handler.h"
#include "social/chat/conversation_panel.h"
#include "social/clan/clan_handler.h"
#include "social/friends/friend_list.h"
#include "social/groups/group_samples.h"
#include "social/hub/home_tab_social_dialog.h"
#include "social/hub/hub_screens.h"
#include "social/user/user_db.h"
#include "ui/home/home_ui.h"

namespace racer::social {
namespace {

// Friends and Requests are single JSON members without outer braces, and MeetPeople joins them
// into one object. ID 200008 is listed here as a friend, which the PlayerInfoDialog sample relies
// on.
constexpr std::string_view Friends = R"("friendInfoList": [
  {"friendUser": {"userID": "200008", "nickname": "Alexandra Torres", "faceURL": "local://avatar_animal_2502", "pvpScore": 988, "pvpStage": 8}},
  {"friendUser": {"userID": "11", "nickname": "김민준", "faceURL": "local://avatar_animal_2202", "pvpScore": 2870, "pvpStage": 12}},
  {"friendUser": {"userID": "12", "nickname": "Маргарита", "faceURL": "local://avatar_animal_1802", "pvpScore": 1610, "pvpStage": 10}},
  {"friendUser": {"userID": "13", "nickname": "João Carlos Melo", "faceURL": "local://avatar_animal_1302", "pvpScore": 402, "pvpStage": 5}},
  {"friendUser": {"userID": "14", "nickname": "陈思远", "faceURL": "local://avatar_animal_902", "pvpScore": 5210, "pvpStage": 15}},
  {"friendUser": {"userID": "15", "nickname": "Ivy", "faceURL": "local://avatar_animal_602", "pvpScore": 61, "pvpStage": 2}}])";
// ID 200025 is in this list but not among the friends, so its card shows the stranger's view.
constexpr std::string_view Requests = R"("friendpManageRequestList": [
  {"fromUserID": "20", "fromNickname": "陈思远", "fromFaceURL": "local://avatar_animal_902"},
  {"fromUserID": "21", "fromNickname": "Rosalind", "fromFaceURL": "local://avatar_animal_602"},
  {"fromUserID": "200025", "fromNickname": "Максимилиан Крюк", "fromFaceURL": "local://avatar_animal_1802"},
  {"fromUserID": "23", "fromNickname": "Ayşe Yılmaz", "fromFaceURL": "local://avatar_animal_1902"},
  {"fromUserID": "24", "fromNickname": "สมชาย", "fromFaceURL": "local://avatar_animal_402"}])";
// Unlike the two fragments above, this is a complete object and is pushed as it stands. It mixes
// entries with and without onlineStatus, and includes 21, who has only sent a request.
constexpr std::string_view States = R"({"userWatchlist": [
  {"userID": "200008", "onlineStatus": 1}, {"userID": "11", "onlineStatus": 1}, {"userID": "12"},
  {"userID": "13"}, {"userID": "14", "onlineStatus": 1}, {"userID": "15"}, {"userID": "21", "onlineStatus": 1}]})";

void MeetPeople() {
  net::ReceivePush("game.item.sync",
                   R"({"currencyBalance": {"501": 900}})");  // unlocks the social hub
  // In the format string, doubled braces print one brace, so the result is an object holding both
  // lists.
  net::ReceivePush("topic.friend.sync", fmt::format("{{{}, {}}}", Friends, Requests));
  net::ReceivePush("user.status.boot.sync", States);
}

void ReceiveMessages() {
  constexpr struct {
    const char *userId, *words;
    // Rows that leave out the last value are text messages; the row for user 14 overrides it and
    // has no words.
    int minutes, contentType = Constant::Text;
  } messages[] = {{"200008", "On my way!", 2},
                  {"11", "내일 아레나에서 만나요! 🐼", 18},
                  {"12", "Спасибо за гонку!", 300},
                  {"13", "Consegui a Clover! Nem acredito, foi na primeira vez que tentei.", 65},
                  {"14", "", 2900, Constant::FriendAddedNotification}};
  for (const auto& [userId, words, minutes, contentType] : messages) {
    pb::MsgData message;
    message.set_sendid(userId);
    message.set_recvid(SocialHelper::UserId());
    // The ID is built from fixed values, such as "11_18", so running the sample again produces the
    // same message IDs.
    message.set_clientmsgid(fmt::format("{}_{}", userId, minutes));
    message.set_sessiontype(ChatConst::SingleChatType);
    message.set_contenttype(contentType);
    message.set_content(words);
    // Turns an age in minutes into milliseconds before now: 18 gives 1,080,000. The product is an
    // int, so with 32 bits an age above 35,791 minutes would overflow.
    message.set_sendtime(SocialHelper::GetMillionSeconds() - minutes * 60'000);
    net::ReceivePush("im.msg.receive", ToJson(message));
  }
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
// Skips MeetPeople, so this sample adds no requests of its own.
RACER_SAMPLE(FriendApplicationDialog, Empty) { core::Open<FriendApplicationDialog>(); }

void OpenHub() { ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::WholeSocial); }
void OpenHub(SocialTabType tab) {
  OpenHub();
  // The view is looked up after the home was told to show the module, and the result is used
  // without a null check, so the order matters.
  core::FindView<HomeTabSocialDialog>()->SelectTab(tab);
}

RACER_SAMPLE(HomeTabSocialDialog) { OpenHub(); }
// The page requests the clan from the server, so the player must really be in one.
RACER_SAMPLE(HomeTabSocialDialog, Member) {
  // Joins only when the player has no clan, so running the sample again does not send another
  // join. OpenHub does not wait for the result; the clan tab updates itself on OnJoinedGroupAdded.
  if (!ClanHandler::IsInClan())
    core::Context::Services<SocialController>().group.JoinGroup("800103");
  OpenHub();
}
RACER_SAMPLE(HomeTabSocialDialog, Menu) {
  pb::GroupInfo clan;
  clan.set_groupname("Mud Larks");
  clan.set_grouptype(2);
  clan.set_faceurl(ClanManager::GetConfig().ClanAvatar.at(0).Avatar);
  // The group described above is used only if the player has no clan yet. Otherwise the menu opens
  // for the existing clan, whatever its name.
  if (!ClanHandler::IsInClan()) core::Context::Services<SocialController>().group.CreateGroup(clan);
  OpenHub();
  core::Later<ClanMainBubble>([](ClanMainBubble& menu) { menu.OnClickBubble(); });
}
RACER_SAMPLE(HomeTabSocialDialog, NoFriends) { OpenHub(SocialTabType::FriendsPage); }
// The tab requests the friends from the server, so the sample's friends must arrive after the
// answer.
RACER_SAMPLE(HomeTabSocialDialog, Friends) {
  OpenHub(SocialTabType::FriendsPage);
  core::Later<FriendsPanel>([](FriendsPanel&) { MeetPeople(); });
}
RACER_SAMPLE(HomeTabSocialDialog, Chats) {
  MeetPeople();
  ReceiveMessages();
  OpenHub(SocialTabType::ChatPanel);
  core::Later<ConversationPanel>([](ConversationPanel& panel) {
    auto& chats = core::Context::Services<SocialController>().ConvHandler;
    // The conversation with user 11 must exist here, because the result is dereferenced at once.
    // That is why ReceiveMessages runs before the hub opens.
    if (!ConversationDBUtil::GetLocalConversation("single_11")->IsPinned) {
      chats.MarkConversationPinned("single_11");
    }
    chats.MarkConversationRecvMsgOpt("single_11", ChatConst::ReceiveNotNotifyMessage);
    panel.Refresh();
    // Picks the item after the refresh, so that the long click acts on the list as redrawn. At
    // least one conversation must be present, since front() on an empty list is undefined.
    panel.OnLongClickListener(panel.GetComponentsInChildren<ConversationItem>().front());
  });
}

}  // namespace
}  // namespace racer::social
