/*
 * Fills the chat dialog with invented players and messages and opens it in several states. Most
 * data enters as JSON through net::ReceivePush, and only the clan and its members are written
 * straight to the database. The order matters: first the people, then the messages, then the
 * pushes that name a message by its ID, and finally the dialog. Samples that act on the open
 * dialog do so through Later.
 */
#include <boost/json.hpp>

#include "core/dialog/samples.h"
#include "engine/data/json.h"
#include "net/account/login_helper.h"
#include "net/push/receive_push.h"
#include "proto/message_json.h"
#include "social/base/constant.h"
#include "social/base/social_helper.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_dialog.h"
#include "social/chat/chat_handler.h"
#include "social/chat/translate_handler.h"
#include "social/groups/group_db.h"

namespace racer::social {
namespace {

constexpr const char *Clan = "clan_1", *Friend = "10";

struct Sample {
  const char* writer;  // empty for the player
  int minutes;         // ago
  std::int32_t contentType;
  std::string content;
};

// In the clan, the clan is the recipient. In a single chat, a message from the friend goes to the
// player, and one from the player goes to Friend.
void Receive(const Sample& sample, std::int32_t sessionType) {
  const bool isClan = sessionType == ChatConst::ClanChatType;
  const std::string self = SocialHelper::UserId();
  pb::MsgData data;
  data.set_sendid(*sample.writer ? sample.writer : self);
  data.set_recvid(isClan ? Clan : *sample.writer ? self : Friend);
  if (isClan) data.set_groupid(Clan);
  // Built from the session type, the writer and the minutes, so that other pushes can name the
  // message. Two messages by one writer in the same chat need different minutes, or the second
  // would replace the first.
  data.set_clientmsgid(fmt::format("{}_{}_{}", sessionType, sample.writer, sample.minutes));
  data.set_sessiontype(sessionType);
  data.set_contenttype(sample.contentType);
  data.set_content(sample.content);
  // For example, 65 minutes are 65 * 60,000 = 3,900,000 milliseconds.
  data.set_sendtime(SocialHelper::GetMillionSeconds() - sample.minutes * 60'000);
  net::ReceivePush("im.msg.receive", ToJson(data));
}

// Must run before messages are received, because the texts of some notifications contain the
// sender's name. The clan has the same five players as the friend list.
void MeetPeople() {
  net::ReceivePush("topic.friend.sync", R"({"friendInfoList": [
    {"friendUser": {"userID": "10", "nickname": "Juniper", "faceURL": "local://avatar_animal_202"}},
    {"friendUser": {"userID": "14", "nickname": "João Carlos Melo", "faceURL": "local://avatar_animal_1302"}},
    {"friendUser": {"userID": "13", "nickname": "Олександр", "faceURL": "local://avatar_animal_502"}},
    {"friendUser": {"userID": "21", "nickname": "小林はるか", "faceURL": "local://avatar_animal_1402"}},
    {"friendUser": {"userID": "15", "nickname": "Ivy", "faceURL": "local://avatar_animal_602"}}]})");
  // Covers different states: 10 and 21 have an online status, 14 and 13 are listed without one,
  // and 15 is not listed.
  net::ReceivePush("user.status.boot.sync", R"({"userWatchlist": [
    {"userID": "10", "onlineStatus": 1}, {"userID": "14"}, {"userID": "13"},
    {"userID": "21", "onlineStatus": 1}]})");
  LocalGroup clan;
  clan.GroupID = Clan;
  clan.GroupName = "Sunny Striders";
  clan.FaceURL = "local://avatar_animal_102";
  clan.GroupType = static_cast<std::int32_t>(GroupType::Clan);
  GroupDB::InsertOrReplace(clan);
  for (const char* userId : {"10", "14", "13", "21", "15"}) {
    LocalGroupMember member;
    member.Id = GroupDB::MakeId(Clan, std::string(userId));
    member.GroupID = Clan;
    member.UserID = userId;
    GroupDB::InsertOrReplace(member);
  }
}

// The content of a Quote is JSON with the new text and a copy of the quoted message, unlike that
// of a Text, which is the text itself.
std::string MakeQuote(const std::string& text, const std::string& quoted) {
  MsgStruct message;
  message.ContentType = Constant::Text;
  message.Content = quoted;
  return engine::WriteJson(QuoteElem{text, message.CopyForQuoting()}, engine::JsonEnums::Names);
}

void OpenClanChat() {
  MeetPeople();
  // Only serves to create the card below and is not stored.
  LocalGroup team;
  team.GroupID = "team_1";
  team.GroupName = "Juniper’s Team";
  // The oldest comes first, because each message that updates the conversation overwrites its
  // latest text and time.
  const Sample samples[] = {
      {"13", 65, Constant::Text, "Новий рекорд! 🏆"},
      {"15", 60, Constant::MemberEnterNotification, ""},
      {"10", 12, Constant::Text, "Who joins the relay tonight?"},
      {"14", 8, Constant::Quote,
       MakeQuote("¡Claro! Llevo a Clover 🐰", "Who joins the relay tonight?")},
      {"", 6, Constant::Text,
       "I’m in! My fox has been stretching all morning and wants the last lap."},
      {"10", 3, Constant::Card,
       engine::WriteJson(ChatCardHandler::CreateBattleTeamChatCard(team),
                         engine::JsonEnums::Names)},
      {"", 0, Constant::Text, "On my way!"}};
  for (const Sample& sample : samples) Receive(sample, ChatConst::ClanChatType);
  // Translates the quote that 14 wrote 8 minutes ago. Its ID changes with the writer and the
  // minutes in the list above, so this push must change with them.
  net::ReceivePush("chat.translate",
                   R"({"clientMsgId": "5_14_8", "text": "Sure! I’ll bring Clover 🐰"})");
  // Refuses the player's last message, so that the dialog shows a failed one. The writer is empty
  // and the minutes are 0, which gives the ID 5__0.
  net::ReceivePush("chat.send", R"({"clientMsgID": "5__0", "errCode": 1})");
  // Leaves the clan afterwards, because the samples of other dialogs expect a player without a
  // clan.
  const auto leave = [] {
    // value() throws if the clan is no longer stored, so nothing else may remove it while the
    // dialog is open.
    GroupDB::DeleteItem(GroupDB::GetJoinedGroup(Clan).value());
    GroupDB::DeleteAllMembers(Clan);
  };
  core::Open<ChatDialog>(
      ChatDialogCtx{{leave}, "Sunny Striders", "", Clan, ChatConst::ClanChatType});
}

RACER_SAMPLE(ChatDialog) { OpenClanChat(); }

RACER_SAMPLE(ChatDialog, Friend) {
  MeetPeople();
  for (const Sample& sample : {Sample{"10", 30, Constant::FriendAddedNotification, ""},
                               Sample{"10", 26, Constant::Text, "Hi! Your otter is so fast 😮"},
                               Sample{"", 25, Constant::Text, "Thank you!"}}) {
    Receive(sample, ChatConst::SingleChatType);
  }
  // A single chat sets the receiver and leaves the group empty.
  core::Open<ChatDialog>(ChatDialogCtx{{}, "Juniper", Friend, "", ChatConst::SingleChatType});
}

// Runs the action when the dialog has been open for a moment.
void Later(std::function<void(ChatField& field)> action) {
  // The dialog must already be open. Its field is only looked up after the delay, when the action
  // runs.
  const engine::Ref<ChatDialog> dialog = core::FindOpen<ChatDialog>();
  DelayedCall(*dialog, 0.2f, [dialog, action = std::move(action)] {
    action(*engine::Ref(dialog->GetComponentInChildren<ChatField>()));
  });
}

RACER_SAMPLE(ChatDialog, Actions) {
  OpenClanChat();
  Later([](ChatField& field) {
    const std::vector<ChatContentChatItem*> items =
        field.GetComponentsInChildren<ChatContentChatItem>();
    // If there are no items, the index wraps round to a huge number and at() throws.
    items.at(items.size() - 1)->OnMessageClick();
  });
}

RACER_SAMPLE(ChatDialog, Mention) {
  OpenClanChat();
  Later([](ChatField& field) {
    engine::Ref(field.GetComponentInChildren<engine::TextInput>())->SetText("@");
  });
}

RACER_SAMPLE(ChatDialog, Answer) {
  OpenClanChat();
  Later([](ChatField& field) {
    const ChatContentData data{ChatDbUtil::GetMessageList(Clan, ChatConst::ClanChatType, 3, 0)[0],
                               {}};
    // Raises the event of the menu directly, so the menu need not be shown first. The message
    // comes from the database, as the samples were stored when they were received.
    engine::Ref(field.GetComponentInChildren<ChatMsgBubble>())
        ->onOperationEvent(data, OperationType::Quote);
    // Long enough to need several lines, so that the sample shows the input with a quote and a
    // long text together.
    engine::Ref(field.GetComponentInChildren<engine::TextInput>())
        ->SetText(
            "We should meet at the arena first, so that everybody can warm up before the relay "
            "begins. "
            "I’ll bring milk!");
  });
}

}  // namespace
}  // namespace racer::social
