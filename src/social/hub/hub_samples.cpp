#include "core/dialog/samples.h"
#include "net/push/push_msg_controller.h"
#include "proto/event_catalogue.h"
#include "proto/message_json.h"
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

}  // namespace
}  // namespace racer::social
