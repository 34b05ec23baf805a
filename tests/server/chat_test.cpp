/*
 * Tests how the server accepts, delivers, stores and limits chat messages, by playing the game's
 * side of the protocol. A test sends requests through a client and reads the answers as pushes by
 * event name, while ReadAll opens a second GameSession for the same player and decodes the raw
 * frames. The first way shows what was delivered at once, the second what a new device can still
 * fetch by number. Two players must be friends before they can write to each other, so tests with
 * real senders call Befriend first.
 */
#include "server/social/chat.h"

#include <boost/json.hpp>
#include <set>

#include "engine/data/json.h"
#include "server/scripted_players.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_handler.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using social::ChatConst;
using social::Constant;

class ServerChatTest : public test::ServerTest {
 protected:
  // The sender id is false, so FriendsCanChat can tell whether the server puts in the real one.
  // The text doubles as the client message id, so messages with equal text also share their id.
  static MsgData Write(const Player& to, const std::string& text) {
    MsgData message;
    message.set_sendid("somebody else");
    message.set_recvid(to.GetUserId());
    message.set_clientmsgid(text);
    message.set_sessiontype(ChatConst::SingleChatType);
    message.set_contenttype(Constant::Text);
    message.set_content(text);
    return message;
  }
  // Friendship comes about without an explicit answer here: the second request meets the first
  // one, which is still open in the other direction.
  static void Befriend(Player& one, Player& other) {
    AskToBeFriends(one, other);
    AskToBeFriends(other, one);
  }
  // Returns all pushes of the topic, as a new device of the player receives them. Like the game,
  // it pulls the numbers after those that it has, but fewer at once.
  static std::vector<GeneralMsgData> ReadAll(Player& player, TopicType wanted) {
    constexpr std::uint32_t AtOnce = 10;
    std::vector<GeneralMsgData> pushes;
    // The callback writes both numbers while Receive runs, so they are up to date as soon as
    // Receive returns. The loop below depends on that.
    std::uint32_t has = 0, last = 0;
    GameSession device(player, [&](const std::string& frame) {
      Resp response;
      ASSERT_TRUE(response.ParseFromString(frame));
      for (const auto& topic : response.maxandminseqresp().convmaxandminseq()) {
        if (topic.key() != wanted) continue;
        // The lowest number counts as already received, since the first pull asks for the number
        // after it.
        has = topic.value().minseq();
        last = topic.value().maxseq();
      }
      for (const auto& topic : response.pullmsgbyseqlistresp().topicmsgdatalist()) {
        for (const auto& push : topic.value().msgdatalist()) {
          pushes.push_back(push);
          // The last push of a list decides where the next pull starts, so pushes must arrive in
          // ascending order.
          has = push.seqid();
        }
      }
    });
    Req question;
    question.mutable_maxandminseqreq()->add_topiclist(wanted);
    device.Receive(question.SerializeAsString());
    // Starting with before = last lets the first round run whenever something is left to pull.
    // With has = 0 and last = 25, three rounds ask for 1 to 10, 11 to 20 and 21 to 30. A round
    // that brings nothing new ends the loop, so a missing stretch of numbers cannot make it run
    // forever.
    for (std::uint32_t before = last; has != before && has < last;) {
      before = has;
      Req request;
      auto& numbers = *request.mutable_pullmsgbyseqlistreq()->add_topicseqlist();
      numbers.set_key(wanted);
      for (std::uint32_t i = 1; i <= AtOnce; ++i) numbers.mutable_value()->add_seqlist(has + i);
      device.Receive(request.SerializeAsString());
    }
    return pushes;
  }
  // Unpacks the message inside each push of the chat topic and returns the texts in the order in
  // which they were pulled.
  static std::vector<std::string> ReadLetters(Player& player) {
    std::vector<std::string> letters;
    for (const GeneralMsgData& push : ReadAll(player, Topic_Chat)) {
      MsgData message;
      EXPECT_TRUE(message.ParseFromString(push.data()));
      letters.push_back(message.content());
    }
    return letters;
  }
};

TEST_F(ServerChatTest, FriendsCanChat) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  ann.Send("chat.send", Write(ben.player, "stranger"));
  EXPECT_EQ(ann.Get<MsgDataResp>("chat.send").errcode(), 601);
  Befriend(ann.player, ben.player);
  // Becoming friends can cause pushes of its own. They are dropped, so that the checks below see
  // what "hi" caused.
  ann.TakePushes();
  ben.TakePushes();
  ann.Send("chat.send", Write(ben.player, "hi"));
  EXPECT_EQ(ann.Get<MsgDataResp>("chat.send").errcode(), 0);
  // The sender receives a copy of the message too, with the same content as the friend's.
  for (const test::ServerClient* reader : {&ann, &ben}) {
    const auto message = reader->Get<MsgData>("im.msg.receive");
    EXPECT_EQ(message.clientmsgid(), "hi");
    EXPECT_EQ(message.sendid(), ann.player.GetUserId())
        << "must not trust the sender id in the message";
  }
  // This content type belongs to notices of the server, so a player must not be able to send it,
  // even to a friend.
  MsgData notice = Write(ben.player, "I am the system");
  notice.set_contenttype(Constant::MemberKickedNotification);
  ann.Send("chat.send", notice);
  EXPECT_NE(ann.Get<MsgDataResp>("chat.send").errcode(), 0);
}

// Messages that do not fit into one frame would keep the friend from signing in again.
TEST_F(ServerChatTest, PulledMessagesFitOneFrame) {
  constexpr std::size_t Frame = 2 << 20;
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  Befriend(ann.player, ben.player);
  MsgData message = Write(ben.player, "hi");
  // The same player is mentioned a million times, but the delivered message must name him once.
  for (int i = 0; i < 1'000'000; ++i) message.add_atuseridlist(ben.player.GetUserId());
  ann.Send("chat.send", message);
  EXPECT_EQ(ben.Get<MsgData>("im.msg.receive").atuseridlist_size(), 1);

  PullMsgBySeqListReq missing;
  auto& numbers = *missing.add_topicseqlist();
  numbers.set_key(Topic_Chat);
  message = Write(ben.player, "long");
  // 400 texts of 16,000 characters are 6.4 million bytes, about three times the 2,097,152 bytes of
  // Frame. One answer therefore cannot hold them all.
  message.set_content(std::string(16'000, 'a'));
  for (int i = 0; i < 400; ++i) {
    ann.Send("chat.send", message);
    numbers.mutable_value()->add_seqlist(1 + i);
  }
  int found = 0;
  GameSession again(ben.player, [&](const std::string& frame) {
    EXPECT_LT(frame.size(), Frame);
    Resp response;
    ASSERT_TRUE(response.ParseFromString(frame));
    for (const auto& topic : response.pullmsgbyseqlistresp().topicmsgdatalist())
      found += topic.value().msgdatalist_size();
  });
  // Like the game, pulls again what is still missing.
  for (int before = -1; found != before;) {
    before = found;
    auto& left = *numbers.mutable_value()->mutable_seqlist();
    // Numbers start at 1 and arrive in order, so the count of pushes found is also the highest
    // number received. After 120 pushes, 1 to 120 are erased and the next pull starts at 121. At
    // first found is 0 and nothing is erased.
    left.erase(left.begin(), std::ranges::upper_bound(left, found));
    Req request;
    *request.mutable_pullmsgbyseqlistreq() = missing;
    again.Receive(request.SerializeAsString());
  }
  EXPECT_EQ(found, 400);
}

TEST_F(ServerChatTest, FloodDoesNotDisplaceOtherMessages) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  Player& cem = Join("cem").player;
  Befriend(ann.player, cem);
  Befriend(ben.player, cem);
  ann.Send("chat.send", Write(cem, "Dinner at eight?"));
  // Ben's flood may push out his own older letters, so fewer than 1000 remain in all, but his
  // newest one and Ann's single letter must stay.
  constexpr int Many = 1000;
  for (int i = 1; i <= Many; ++i) ben.Send("chat.send", Write(cem, fmt::format("la {}", i)));
  const std::vector<std::string> letters = ReadLetters(cem);
  EXPECT_EQ(std::ranges::count(letters, "Dinner at eight?"), 1);
  EXPECT_EQ(letters.back(), fmt::format("la {}", Many));
  EXPECT_LT(letters.size(), Many);
  // Messages from many members of a clan must not displace Ann's message, either.
  for (int i = 0; i < Many; ++i) {
    // Each message has a different sender, so a limit per sender alone would not protect Ann's
    // letter. Deliver is called directly and needs no client for the strangers.
    Player& stranger = *world->players.Find(GetScriptedPlayers()[i].userId);
    Deliver(MakeMessage(stranger, "800101", ChatConst::ClanChatType, Constant::Text, "hi"), {&cem});
  }
  EXPECT_EQ(std::ranges::count(ReadLetters(cem), "Dinner at eight?"), 1);
}

// Older versions stored the newest pushes of each topic without their senders, and the number up to
// which the game had received them.
TEST_F(ServerChatTest, OldServerFilesKeepMissedMessages) {
  constexpr int Letters = 511;
  Player& cem = Join("cem").player;
  for (int i = 0; i < Letters; ++i)
    Deliver(MakeMessage(cem, cem.GetUserId(), ChatConst::SingleChatType, Constant::Text, "old"),
            {&cem});
  for (const char* result : {"seen", "missed"})
    cem.PushNumberedBytes(Topic_Gameplay, Events::PvPFinish, result);
  // The states must be written to the player's document first, because the lines below edit them
  // there.
  world->players.KeepStates();
  cem.ForgetStates();
  boost::json::object& state = world->players.GetDocument(cem.GetUserId()).at("state").as_object();
  ASSERT_TRUE(state.erase("keptPushes"));
  // Marks number 1 of the topic, "seen", as received. Number 2, "missed", is thus the one push
  // that the device must still get.
  state["forgottenTopics"] = {{std::to_string(Topic_Gameplay), 1}};
  Restart();

  // The player is looked up again in the restarted world instead of through the earlier reference.
  Player& back = *world->players.FindByDevice("cem");
  Deliver(MakeMessage(back, back.GetUserId(), ChatConst::SingleChatType, Constant::Text, "new"),
          {&back});
  const std::vector<std::string> letters = ReadLetters(back);
  EXPECT_EQ(std::ranges::count(letters, "old"), Letters);
  EXPECT_EQ(std::ranges::count(letters, "new"), 1);
  const auto results = ReadAll(back, Topic_Gameplay);
  ASSERT_EQ(results.size(), 1u);
  EXPECT_EQ(results[0].data(), "missed");
}

// Players who accept the card join the team that it names.
TEST_F(ServerChatTest, TeamCardMustShowSendersTeam) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  Befriend(ann.player, ben.player);
  GroupInfo wanted;
  wanted.set_grouptype(static_cast<int>(social::GroupType::Team));
  wanted.set_groupname("Larks");
  // Sends Ben a card with the given team id and name and returns the error code, 0 if the card was
  // accepted. Id and name must both match Ann's team, so a true id under a false name is refused.
  const auto share = [&](const std::string& id, const std::string& name) {
    social::LocalGroup shown;
    shown.GroupID = id;
    shown.GroupName = name;
    MsgData message = Write(ben.player, name);
    message.set_contenttype(Constant::Card);
    message.set_content(engine::WriteJson(social::ChatCardHandler::CreateBattleTeamChatCard(shown),
                                          engine::JsonEnums::Names));
    ann.Send("chat.send", message);
    return ann.Get<MsgDataResp>("chat.send").errcode();
  };
  Group team(ann.player, wanted);
  team.Save();
  EXPECT_EQ(share(team.info.groupid(), "Larks"), 0);
  EXPECT_NE(share(team.info.groupid(), "Ben's best friends"), 0);
  EXPECT_NE(share("800101", "Larks"), 0) << "must not share a clan as a team";
}

TEST_F(ServerChatTest, ScriptedFriendsReplyAndAreTranslated) {
  test::ServerClient& ann = Join("ann");
  Player& friendly = *world->players.Find(GetScriptedPlayers()[100].userId);
  Befriend(ann.player, friendly);
  ann.TakePushes();
  ann.Send("chat.send", Write(friendly, "hi"));
  // Ann's own copy of "hi" arrives under the same event as the reply, so it must be taken away
  // before the reply is read.
  ann.TakePushes();
  Advance(10);
  const auto answer = ann.Get<MsgData>("im.msg.receive");
  EXPECT_EQ(answer.sendid(), friendly.GetUserId());
  TranslateMsg request;
  request.set_clientmsgid(answer.clientmsgid());
  request.set_text(answer.content());
  std::set<std::string> translations;
  // Four requests must give three different texts: each language has its own, and the repeated
  // "ja" gives the same one again.
  for (const char* language : {"zh-CN", "ja", "pt", "ja"}) {
    request.set_targetlang(language);
    // Without this, a missing answer would go unnoticed, as the previous translation could be read
    // again.
    ann.TakePushes();
    ann.Send("chat.translate", request);
    translations.insert(ann.Get<TranslateMsg>("chat.translate").text());
  }
  EXPECT_EQ(translations.size(), 3u);
  request.set_text("Grüße aus Köln!");
  ann.Send("chat.translate", request);
  EXPECT_EQ(ann.GetRefusal("chat.translate"), 400) << "must not pass the original as a translation";
}

// Another device receives the same settings.
TEST_F(ServerChatTest, ConversationsKeepTheirSettings) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  Befriend(ann.player, ben.player);
  const std::string id = "single_" + ben.player.GetUserId();
  ModifyConversationFieldReq pin;
  pin.mutable_conversation()->set_conversationid(id);
  pin.mutable_conversation()->set_ispinned(true);
  pin.set_fieldtype(ChatConst::FieldIsPinned);
  ann.Send("conv.field.update", pin);
  // The setting must have been stored, because the restarted server is asked for it through a new
  // client of the same player.
  Restart();
  test::ServerClient& later = Join("ann");
  later.session.Begin();
  const auto sync = later.Get<SyncConversationResp>("topic.conversation.sync");
  ASSERT_EQ(sync.conversationlist_size(), 1);
  EXPECT_EQ(sync.conversationlist(0).conversationid(), id);
  EXPECT_TRUE(sync.conversationlist(0).ispinned());
}

}  // namespace
}  // namespace racer::server
