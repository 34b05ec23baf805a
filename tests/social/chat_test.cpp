/*
 * Checks the chat logic without screens: what is stored, counted and reported when messages arrive
 * or are sent, refused, revoked, deleted or translated. Pushes take the place of the server, and
 * outgoing requests are caught with AwaitRequest. Pins, deletions and revocations show up locally
 * at once and are undone if the server refuses them, so tests answer a request and then look
 * again. Answers without an id are matched to requests in the order of sending, and tests must
 * answer in that order. The fixture's listener writes notifications into one string, while
 * Describe and GetStatus read the local database.
 */
#include "core/dialog/dialog.h"
#include "core/events/event_bus.h"
#include "core/events/event_change_lang.h"
#include "core/events/launch_events.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_handler.h"
#include "social/chat/chat_view_ext.h"
#include "social/chat/conversation_handler.h"
#include "social/groups/group_db.h"
#include "social/social_test.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {
namespace {

constexpr std::int32_t Single = ChatConst::SingleChatType, Clan = ChatConst::ClanChatType;

// Player 7 and player 1 are friends.
class ChatTest : public SocialTest {
 protected:
  // Writes the notifications into one string so that a test can check their kind, order and number
  // at once: "+id " for a new message, "-id " for a revoked one, whose id is the content of the
  // revocation, and "!code:status " for a failed one. A missing reply counts as code -1 and a
  // missing message as status 0.
  struct Listener : engine::Tracked {
    Listener() {
      auto& news = core::Context::Services<SocialController>().ChatNotify.Listener;
      news.OnRecvNewMessage += engine::Bind<&Listener::OnNew>(this);
      news.OnRevokeMessage += engine::Bind<&Listener::OnRevoke>(this);
      news.OnSendMessageError += engine::Bind<&Listener::OnError>(this);
    }
    void OnNew(const MsgStruct& message) { received += "+" + message.ClientMsgID + " "; }
    void OnRevoke(const MsgStruct& message) { received += "-" + message.Content + " "; }
    void OnError(const pb::MsgDataResp* reply, const MsgStruct* message) {
      received +=
          fmt::format("!{}:{} ", reply ? reply->errcode() : -1, message ? message->Status : 0);
    }
    std::string Take() { return std::exchange(received, {}); }
    std::string received;
  };

  // Builds a message for the friend's chat or, with another session type, for group c1. Clan and
  // team messages thus share a group and differ in their session type. Messages also share one
  // time, so tests that need an order by time set it themselves.
  static pb::MsgData Make(const std::string& id, const std::string& writer,
                          std::int32_t contentType, const std::string& content,
                          std::int32_t sessionType = Single) {
    pb::MsgData data;
    data.set_clientmsgid(id);
    data.set_sendid(writer);
    data.set_recvid(sessionType != Single ? "c1" : writer == "7" ? "1" : "7");
    if (sessionType != Single) data.set_groupid("c1");
    data.set_sessiontype(sessionType);
    data.set_contenttype(contentType);
    data.set_content(content);
    data.set_sendtime(1000);
    return data;
  }
  static void Receive(const pb::MsgData& data) { Push("im.msg.receive", ToJson(data)); }

  // Returns "<unread count> <latest message>"; empty if there is no conversation.
  static std::string Describe(const std::string& convId) {
    const auto found = ConversationDBUtil::GetLocalConversation(convId);
    return found ? fmt::format("{} {}", found->UnreadCount, found->LatestMsg) : "";
  }
  // Returns 0 if the message is not stored. In these tests 1 is a message waiting for the server,
  // 2 one that was received or sent, 3 a failed one, 5 a revoked one and 6 one received with
  // conversationUpdate switched off.
  static int GetStatus(const std::string& id) {
    const auto row = ChatDbUtil::GetLocalChatLog(id);
    return row ? row->Status : 0;
  }
  bool IsDotLit() {
    Run(0);
    return core::Context::Services<ui::RedDotManager>().GetDotNum(
               std::string(ui::RedDotConst::HomeSocialTab) + ".2") > 0;
  }
  // Sends a text to friend 1 and returns its id, which is made while sending and is therefore cut
  // out of the request: the 32 characters behind the key.
  std::string SendText(const std::string& text) {
    MsgStruct message;
    message.Content = text;
    core::Context::Services<SocialController>().Integration.SendNormalMessage(message, "1", Single);
    const std::string request = AwaitRequest("chat.send");
    const std::string_view key = "\"clientMsgID\":\"";
    return request.substr(request.find(key) + key.size(), 32);
  }

  Listener listener;
};

TEST_F(ChatTest, StoresAndCountsReceivedMessages) {
  // The cases build on each other: the conversation column shows the count and text left by the
  // cases so far, so their order matters. The player's own message b changes the text but leaves
  // the unread count at 1.
  const struct {
    pb::MsgData data;
    // off names an option of the message to switch off, or none if empty. Without history, e is
    // counted and reported but not stored; without conversationUpdate, f is stored but neither
    // reported nor counted.
    const char *off, *unmuted, *conversation;
    int status;
  } cases[] = {
      {Make("a", "1", Constant::Text, "hi"), "", "+a ", "1 hi", 2},
      {Make("b", "7", Constant::Text, "own"), "", "+b ", "1 own", 2},
      {Make("c", "7", Constant::Text, "quiet"), "senderConversationUpdate", "", "1 own", 2},
      {Make("d", "1", Constant::Text, "uncounted"), "unreadCount", "+d ", "1 uncounted", 2},
      {Make("e", "1", Constant::Text, "unkept"), "history", "+e ", "2 unkept", 0},
      {Make("f", "1", Constant::Text, "hidden"), "conversationUpdate", "", "2 unkept", 6},
      {Make("g", "1", Constant::FriendDeletedNotification, ""), "", "", "2 unkept", 0},
      {Make("h", "1", Constant::FriendAddedNotification, ""), "", "+h ",
       "3 You are friends now. Say hello!", 2},
      {Make("", "1", Constant::Text, "nameless"), "", "", "3 You are friends now. Say hello!", 0},
  };
  for (auto [data, off, unmuted, conversation, status] : cases) {
    if (*off) (*data.mutable_options())[off] = false;
    Receive(data);
    EXPECT_EQ(listener.Take(), unmuted) << data.content();
    EXPECT_EQ(Describe("single_1"), conversation) << data.content();
    EXPECT_EQ(GetStatus(data.clientmsgid()), status) << data.content();
  }
  EXPECT_TRUE(IsDotLit());
  core::Context::Services<SocialController>().ConvHandler.MarkConversationRead("single_1");
  EXPECT_FALSE(IsDotLit());
  EXPECT_THAT(AwaitRequest("conv.field.update"), testing::HasSubstr("\"fieldType\":8"));

  // If the server refuses to pin a chat, the pin is rolled back and the player is notified.
  Push("conv.field.update", "{}");
  core::Context::Services<SocialController>().ConvHandler.MarkConversationPinned("single_1");
  EXPECT_TRUE(ConversationDBUtil::GetLocalConversation("single_1")->IsPinned);
  // The refusal names just the event. The empty push above answered the request that marked the
  // chat as read, so the pin is the request left to be refused.
  pb::GeneralMsgData refusal;
  refusal.set_event("conv.field.update");
  refusal.set_errcode(400);
  net::PushMsgController::Instance().HandlePushMsg(refusal);
  EXPECT_FALSE(ConversationDBUtil::GetLocalConversation("single_1")->IsPinned);
  EXPECT_TRUE(core::Dialog<>::CheckDialogShowing("TipsDialog"));
}

// Players can neither revoke nor overwrite messages of others. Malformed content stays readable.
TEST_F(ChatTest, PlayersCanChangeOnlyTheirOwnMessages) {
  Receive(Make("a", "1", Constant::Text, "mine", Clan));
  Receive(Make("r1", "2", Constant::Revoke, "a", Clan));
  Receive(Make("a", "2", Constant::Text, "stolen", Clan));
  EXPECT_EQ(ChatDbUtil::GetLocalChatLog("a")->Content, "mine");
  EXPECT_EQ(GetStatus("a"), 2);
  Receive(Make("r2", "1", Constant::Revoke, "a", Clan));
  EXPECT_EQ(GetStatus("a"), 5);
  // The revocation r1 by user 2 is reported as a message but takes no effect, hence no "-a" before
  // it. The stolen copy of a is not reported.
  EXPECT_EQ(listener.Take(), "+a +r1 -a +r2 ");

  // Cut-off JSON, an unexpected card type, a group that is not a number, an array for an object
  // and a number for a list: each must still yield some text and no battle team.
  const std::pair<std::int32_t, const char*> broken[] = {
      {Constant::Card, "{"},
      {Constant::Card, R"({"ChatCardType": "../../secret", "Details": "{}"})"},
      {Constant::Card, R"({"ChatCardType": "BattleTeam", "Details": "{\"group\":\"?\"}"})"},
      {Constant::Quote, "[]"},
      {Constant::AtText, R"({"AtUserList": 3})"}};
  int number = 0;
  for (const auto& [type, content] : broken) {
    Receive(Make(std::to_string(number++), "1", type, content, Clan));
  }
  const auto messages = ChatDbUtil::GetMessageList("c1", Clan, 5, 0);
  ASSERT_EQ(messages.size(), 5u);
  for (const MsgStruct& message : messages) {
    EXPECT_NE(ChatViewExt::GetContentText(message), "");
    EXPECT_FALSE(ChatCardHandler::ReadBattleTeam(message.ChatCardElem.value_or(ChatCardElem())));
  }
}

TEST_F(ChatTest, RefusedMessageCanBeResent) {
  const std::string id = SendText("hello");
  EXPECT_EQ(GetStatus(id), 1);
  EXPECT_EQ(Describe("single_1"), "0 hello");
  Push("chat.send", fmt::format(R"({{"clientMsgID": "{}", "errCode": 601}})", id));
  EXPECT_EQ(listener.Take(), "!601:3 ");
  const MsgStruct failed = ChatDbUtil::GetMessageList("1", Single, 1, 0).at(0);
  core::Context::Services<SocialController>().ChatHandler.Resend(failed);
  EXPECT_THAT(AwaitRequest("chat.send"), testing::HasSubstr(id));
  // Resends from the same old copy while the first attempt is still under way. One notification at
  // the end shows that the repetition adds nothing.
  core::Context::Services<SocialController>().ChatHandler.Resend(failed);
  Receive(Make(id, "7", Constant::Text, "hello"));
  EXPECT_EQ(GetStatus(id), 2);
  EXPECT_EQ(listener.Take(), "+" + id + " ");

  // If the server refuses to revoke a message, it stays as it was.
  core::Context::Services<SocialController>().Integration.SendRevokeMsg(id, "1", Single);
  // The revocation is stored as the newest message until it is answered; the refusal removes it,
  // which gives status 0, and the message it was aimed at has status 2 again.
  const std::string revoke = ChatDbUtil::GetMessageList("1", Single, 1, 0).at(0).ClientMsgID;
  Push("chat.send", fmt::format(R"({{"clientMsgID": "{}", "errCode": 1}})", revoke));
  EXPECT_EQ(GetStatus(revoke), 0);
  EXPECT_EQ(GetStatus(id), 2);

  listener.Take();
  net::WsClient::Instance().Close();
  MsgStruct lost;
  lost.Content = "lost";
  core::Context::Services<SocialController>().Integration.SendNormalMessage(lost, "1", Single);
  // Without a connection the message fails at once, with no reply to report, hence code -1.
  EXPECT_EQ(listener.Take(), "!-1:3 ");
}

TEST_F(ChatTest, UndeliveredMessageIsMarkedFailed) {
  const std::string refused = SendText("refused");
  pb::GeneralMsgData push;
  push.set_event("chat.send");
  push.set_errcode(403);
  net::PushMsgController::Instance().HandlePushMsg(push);
  EXPECT_EQ(GetStatus(refused), 3) << "must fail after a refusal without a message id";

  const std::string answered = SendText("answered");
  Push("chat.send", fmt::format(R"({{"clientMsgID": "{}", "errCode": 200}})", answered));
  EXPECT_EQ(GetStatus(answered), 1) << "must wait for the server's copy";
  const std::string silent = SendText("silent");
  core::Bus().Publish(core::EventStateReceived{});
  EXPECT_EQ(GetStatus(silent), 1);
  listener.Take();
  // Once the state has arrived, an answered message counts as sent within 2 seconds, even without
  // its copy. A silent one gets longer: no failure is reported in these 2 seconds, and it has
  // failed after 11.
  Run(2);
  EXPECT_EQ(GetStatus(answered), 2) << "must count as sent even without a copy";
  EXPECT_EQ(listener.Take(), "+" + answered + " ");
  Run(9);
  EXPECT_EQ(GetStatus(silent), 3);

  listener.Take();
  const std::string lost = SendText("lost");
  net::WsClient::Instance().EventConnectionLost();
  EXPECT_EQ(GetStatus(lost), 3);
  EXPECT_EQ(listener.Take(), "!-1:3 ");
  Receive(Make(lost, "7", Constant::Text, "lost"));
  EXPECT_EQ(GetStatus(lost), 2) << "must count as sent once its copy arrives";
}

// The server resends messages that a crashed game had not acknowledged.
TEST_F(ChatTest, OnlyNewMessagesCountAsUnread) {
  pb::MsgData message = Make("a", "1", Constant::AtText, R"({"Text": "hi", "AtUserList": ["7"]})");
  Receive(message);
  Receive(message);
  EXPECT_EQ(Describe("single_1"), "1 hi");
  core::Context::Services<SocialController>().ConvHandler.MarkConversationRead("single_1");
  // The chat is read by now, so the repeated message must bring back neither the count nor the
  // mention.
  Receive(message);
  EXPECT_EQ(Describe("single_1"), "0 hi");
  EXPECT_EQ(ConversationDBUtil::GetLocalConversation("single_1")->GroupAtType, 0);
}

TEST_F(ChatTest, HistoriesArePagedAndSeparate) {
  for (int i = 0; i < 25; ++i) {
    pb::MsgData data = Make(fmt::format("m{}", i), i % 2 ? "1" : "7", Constant::Text, "x");
    data.set_sendtime(1000 * (i + 1));
    Receive(data);
    Receive(Make(fmt::format("clan{}", i), "1", Constant::Text, "x", Clan));
    Receive(Make(fmt::format("team{}", i), "1", Constant::Text, "x", ChatConst::TeamChatType));
  }
  net::DB::New("7");  // the next start of the game
  auto& chat = core::Context::Services<SocialController>().ChatHandler;
  std::string start;
  // A page starts from the oldest message of the page before and includes it: after m15-m24 come
  // m6-m15, then the seven messages m0-m6. Asking again from m0 returns just m0, which marks the
  // beginning. An empty start means the newest page.
  for (const char* page : {"m15-m24", "m6-m15", "m0-m6", "m0-m0"}) {
    const auto messages = chat.GetHistoryMessageList("1", Single, 10, start);
    start = messages.front().ClientMsgID;
    EXPECT_EQ(start + "-" + messages.back().ClientMsgID, page);
  }
  // These messages all have the same time.
  start = "";
  // Equal times leave the order of arrival to decide, so that no message is skipped or repeated
  // beyond the shared one where pages meet.
  for (const char* page : {"clan15-clan24", "clan6-clan15", "clan0-clan6"}) {
    const auto messages = chat.GetHistoryMessageList("c1", Clan, 10, start);
    start = messages.front().ClientMsgID;
    EXPECT_EQ(start + "-" + messages.back().ClientMsgID, page);
  }
  // A limit of 0 means no limit.
  EXPECT_EQ(ChatDbUtil::GetMessageList("c1", Clan, 0, 0).size(), 25u);
  ChatDbUtil::DeleteMessageList("c1", Clan);
  EXPECT_EQ(ChatDbUtil::GetMessageList("c1", Clan, 0, 0).size(), 0u);
  EXPECT_EQ(ChatDbUtil::GetMessageList("c1", ChatConst::TeamChatType, 0, 0).size(), 25u);
}

TEST_F(ChatTest, ChatListShowsLatestRemainingMessage) {
  for (const char* text : {"a", "b", "c"}) Receive(Make(text, "1", Constant::Text, text));
  auto& integration = core::Context::Services<SocialController>().Integration;
  integration.DeleteMsg("a");
  EXPECT_EQ(Describe("single_1"), "3 c");
  integration.SendRevokeMsg("c", "1", Single);
  EXPECT_NE(Describe("single_1"), "3 c");
  Refuse("chat.send");
  EXPECT_EQ(Describe("single_1"), "3 c") << "must return if the server refuses to revoke it";
  // Deleting the latest message falls back to the one before. Message a is gone already, so after
  // b no text is left. The unread count stays at 3 throughout.
  for (const auto& [gone, latest] : {std::pair("c", "3 b"), {"b", "3 "}}) {
    integration.DeleteMsg(gone);
    EXPECT_EQ(Describe("single_1"), latest);
  }
}

TEST_F(ChatTest, RepliesQuoteOnlyOneMessage) {
  MsgStruct message;
  message.ContentType = Constant::Text;
  message.Content = "first";
  // Each answer quotes the previous one. CopyForQuoting must leave out what that one quoted
  // itself, or the content would grow with each of the 20 rounds. Writing and reading the element
  // passes the quote through the content.
  for (int i = 0; i < 20; ++i) {
    MsgStruct answer;
    answer.ContentType = Constant::Quote;
    answer.QuoteElem = QuoteElem{"answer", message.CopyForQuoting()};
    answer.WriteElement();
    message = answer;
    message.ReadElement();
  }
  ASSERT_TRUE(message.GetQuoted());
  EXPECT_EQ(ChatViewExt::GetContentText(*message.GetQuoted()), "answer");
  EXPECT_LT(message.Content.size(), 1500u);
}

TEST_F(ChatTest, ServerSyncKeepsLocalUnreadCounts) {
  Receive(Make("a", "1", Constant::Text, "hi"));
  Receive(Make("b", "2", Constant::Text, "hey"));
  // Chat 1 keeps its own count of 1 rather than the server's 9, chat 2 stays though the list lacks
  // it, and chat 3 is new and takes the server's 4 with no text.
  Push("topic.conversation.sync", R"({"conversationList": [
      {"conversationID": "single_1", "conversationType": 1, "userID": "1", "isPinned": true,
       "unreadCount": 9},
      {"conversationID": "single_3", "conversationType": 1, "userID": "3", "unreadCount": 4}]})");
  EXPECT_EQ(Describe("single_1"), "1 hi");
  EXPECT_EQ(Describe("single_2"), "1 hey");
  EXPECT_EQ(Describe("single_3"), "4 ");
  std::string order;
  for (const auto& one : ConversationDBUtil::GetAllLocalConversationList()) order += one.UserID;
  // The pinned chat comes first, then the one with a message, then the one without.
  EXPECT_EQ(order, "123");
  Notify("conversation.notification", Constant::ConversationChangeNotification,
         "ConversationUpdateTips",
         R"({"conversation": {"conversationID": "single_1", "conversationType": 1, "userID": "1",
             "recvMsgOpt": 2}})");
  Receive(Make("c", "1", Constant::Text, "muted"));
  // A muted chat shows the new text but does not count it. A mention still gets through, as the
  // check further down shows.
  EXPECT_EQ(Describe("single_1"), "1 muted");
  auto& chats = core::Context::Services<SocialController>().ConvHandler;
  const auto isMentioned = [] {
    return ConversationDBUtil::GetLocalConversation("single_1")->GroupAtType != 0;
  };
  chats.MarkConversationRead("single_1");
  Receive(Make("d", "1", Constant::AtText, R"({"Text": "hi", "AtUserList": ["7"]})"));
  EXPECT_TRUE(isMentioned());
  chats.MarkConversationRead("single_1");
  EXPECT_FALSE(isMentioned());
}

TEST_F(ChatTest, RefusedChatChangesAreRolledBack) {
  for (const char* writer : {"1", "2"}) Receive(Make(writer, writer, Constant::Text, "hi"));
  auto& chats = core::Context::Services<SocialController>().ConvHandler;
  // Returns "<stored messages> <pinned> <mute option>", with -1 for both settings if the chat is
  // gone.
  const auto describe = [](const std::string& userId) {
    const auto chat = ConversationDBUtil::GetLocalConversation("single_" + userId);
    return fmt::format("{} {} {}", ChatDbUtil::GetMessageList(userId, Single, 0, 0).size(),
                       chat ? chat->IsPinned : -1, chat ? chat->RecvMsgOpt : -1);
  };
  // The first answer belongs to the request that marks the chat as read.
  chats.MarkConversationRead("single_1");
  chats.MarkConversationPinned("single_1");
  chats.MarkConversationRecvMsgOpt("single_1", ChatConst::ReceiveNotNotifyMessage);
  // Read, pin and mute are answered in the order they were sent, so the refusal hits the pin
  // alone: 1 message, not pinned, still muted.
  Push("conv.field.update", "{}");
  Refuse("conv.field.update");
  Push("conv.field.update", "{}");
  EXPECT_EQ(describe("1"), "1 0 2");

  for (const char* userId : {"1", "2"}) {
    chats.DeleteConversation(std::string("single_") + userId, userId, Single);
    EXPECT_EQ(describe(userId), "0 -1 -1");
  }
  Push("conv.delete", "{}");
  Refuse("conv.delete");
  EXPECT_EQ(describe("1"), "0 -1 -1");
  EXPECT_EQ(describe("2"), "1 0 0");
  constexpr const char* Known = R"({"conversationList": [
      {"conversationID": "single_2", "conversationType": 1, "userID": "2"}]})";
  // The server sent this list before it received the deletion.
  chats.DeleteConversation("single_2", "2", Single);
  Push("topic.conversation.sync", Known);
  Push("conv.delete", "{}");
  EXPECT_EQ(describe("2"), "0 -1 -1");
}

TEST_F(ChatTest, DeletedChatStaysDeletedIfAnswerIsLost) {
  constexpr const char* Order = R"(conv.delete {"ownerUserID":"7","conversationID":"single_1")";
  constexpr const char* Known = R"({"conversationList": [
      {"conversationID": "single_1", "conversationType": 1, "userID": "1"}]})";
  const auto describe = [] {
    std::string all;
    for (const MsgStruct& one : ChatDbUtil::GetMessageList("1", Single, 0, 0)) all += one.Content;
    return all + (ConversationDBUtil::GetLocalConversation("single_1") ? "" : "-");
  };
  for (const char* text : {"a", "b"}) Receive(Make(text, "1", Constant::Text, text));
  core::Context::Services<SocialController>().ConvHandler.DeleteConversation("single_1", "1",
                                                                             Single);
  EXPECT_NE(AwaitRequest(Order), "");
  Push("topic.conversation.sync", Known);
  EXPECT_EQ(describe(), "-");
  pb::MsgData later = Make("c", "1", Constant::Text, "c");
  later.set_sendtime(2000);
  Receive(later);
  EXPECT_EQ(describe(), "c") << "must show only new messages";
  Reconnect();
  EXPECT_NE(AwaitRequest(Order), "") << "must resend the deletion";
  // The deleted messages must be kept until the server answers, since a refusal has to bring back
  // a and b ahead of c.
  Refuse("conv.delete");
  EXPECT_EQ(describe(), "abc");
}

TEST_F(ChatTest, LostPinIsResent) {
  Receive(Make("a", "1", Constant::Text, "hi"));
  core::Context::Services<SocialController>().ConvHandler.MarkConversationPinned("single_1");
  EXPECT_NE(AwaitRequest("conv.field.update"), "");
  // The chat was muted on another device.
  Push("topic.conversation.sync", R"({"conversationList": [
      {"conversationID": "single_1", "conversationType": 1, "userID": "1", "recvMsgOpt": 2}]})");
  Reconnect();
  EXPECT_THAT(AwaitRequest("conv.field.update"), testing::HasSubstr("\"isPinned\":true"));
  // The unanswered pin wins over the server's list, which lacks it, while the mute setting from
  // the list is taken over.
  const auto chat = ConversationDBUtil::GetLocalConversation("single_1");
  EXPECT_TRUE(chat->IsPinned);
  EXPECT_EQ(chat->RecvMsgOpt, 2);
}

// Team chats have a separate screen.
TEST_F(ChatTest, TeamChatsDoNotLightTheRedDot) {
  LocalGroup group;
  group.GroupID = "c1";
  // Both rounds use the same group and message id. By the second the message is already known, so
  // the dot lights up because of the group's new type.
  for (const auto& [type, isLit] : {std::pair(GroupType::Team, false), {GroupType::Clan, true}}) {
    group.GroupType = static_cast<std::int32_t>(type);
    GroupDB::InsertOrReplace(group);
    Receive(Make("a", "1", Constant::Text, "hi", Clan));
    EXPECT_EQ(IsDotLit(), isLit);
  }
  Push("topic.group.sync", "{}");
  EXPECT_FALSE(IsDotLit()) << "must go out after leaving the clan";
}

TEST_F(ChatTest, MessageIsTranslatedOnce) {
  auto& translator = core::Context::Services<SocialController>().Translate;
  MsgStruct message;
  message.ClientMsgID = "a";
  message.Content = "Hallo";
  translator.Translate(message);
  EXPECT_EQ(AwaitRequest("chat.translate"),
            R"(chat.translate {"clientMsgId":"a","text":"Hallo","targetLang":"en"})");
  EXPECT_TRUE(translator.Translating("a"));
  Push("chat.translate", R"({"clientMsgId": "a", "text": "你好"})");
  EXPECT_FALSE(translator.Translating("a"));
  EXPECT_EQ(translator.TranslateByCache("a")->TranslateMsg.text(), "你好");

  pb::GeneralMsgData refusal;
  refusal.set_event("chat.translate");
  refusal.set_errcode(504);
  message.ClientMsgID = "b";
  translator.Translate(message);
  net::PushMsgController::Instance().HandlePushMsg(refusal);
  EXPECT_FALSE(translator.Translating("b")) << "must allow another attempt after a refusal";
  translator.Translate(message);
  // The request times out somewhere between 5 and 11 seconds.
  Run(5);
  EXPECT_TRUE(translator.Translating("b"));
  Run(6);
  EXPECT_FALSE(translator.Translating("b")) << "must time out";
  // The refusal carries no message id, so it is taken for the oldest open request: d ends and e
  // goes on.
  for (const char* id : {"d", "e"}) {
    message.ClientMsgID = id;
    translator.Translate(message);
  }
  net::PushMsgController::Instance().HandlePushMsg(refusal);
  EXPECT_TRUE(!translator.Translating("d") && translator.Translating("e"));
  message.ClientMsgID = "b";

  constexpr const char* Late = R"({"clientMsgId": "b", "text": "Hello"})";
  translator.Translate(message);
  engine::Localisation::Instance().SetLanguage("de");
  core::Bus().Publish(core::EventChangeLang{});
  Push("chat.translate", Late);
  EXPECT_FALSE(translator.TranslateByCache("b"))
      << "must ignore a translation into the previous language";
  Push("chat.translate", R"({"clientMsgId": "c", "text": "Hallo"})");
  EXPECT_TRUE(translator.TranslateByCache("c"))
      << "must accept a translation requested before a restart";
  // Running into the time limit allows a new attempt but does not make a late answer worthless, in
  // contrast to a change of language.
  translator.Translate(message);
  Run(11);
  Push("chat.translate", Late);
  EXPECT_TRUE(translator.TranslateByCache("b"));
  // The language is global, so it must be set back for the tests that follow.
  engine::Localisation::Instance().SetLanguage("en");
}

TEST_F(ChatTest, TranslatesLatestMessagesWithTheLanguage) {
  // The notification has no content; its text comes from its type, so the chat list can word it
  // anew in another language.
  Receive(Make("a", "1", Constant::FriendAddedNotification, ""));
  engine::Localisation::Instance().SetLanguage("de");
  core::Bus().Publish(core::EventChangeLang{});
  EXPECT_EQ(Describe("single_1"), "1 Ihr seid jetzt Freunde. Sag Hallo!");
  engine::Localisation::Instance().SetLanguage("en");
}

TEST_F(ChatTest, FormatsAges) {
  // A negative age can come from clocks that disagree. Remainders below a minute are dropped: 3659
  // s is 1 h, and 3660 s is 1 h 1 min.
  const std::pair<int, const char*> ages[] = {{-5, "just now"},        {60, "1 min ago"},
                                              {3600, "1 h ago"},       {3659, "1 h ago"},
                                              {3660, "1 h 1 min ago"}, {86'400, "1 d ago"}};
  for (const auto& [seconds, words] : ages) {
    EXPECT_EQ(ChatHandler::GetIntervalByStamp(seconds), words) << seconds;
  }
}

}  // namespace
}  // namespace racer::social
