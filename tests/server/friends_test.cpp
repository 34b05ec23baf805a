/*
 * Tests friend requests, their answers and limits, and what friends and strangers learn about a
 * player. Requests go through the same events that the game sends, and results are checked by the
 * numeric types of the friend notifications, by the sync that follows session.Begin, or directly
 * with AreFriends and GetFriends. AskToBeFriends skips the protocol where friendship is just the
 * starting point. The clock moves only through Advance, which also lets scripted players act and
 * delayed notices arrive.
 */
#include "server/social/friends.h"

#include "server/items.h"
#include "server/player_data.h"
#include "server/scripted_players.h"
#include "server/social/online.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using Strings = std::vector<std::string>;

// Values of handleresult in the answer to a friend request.
constexpr int Yes = 1, No = -1;

class FriendshipTest : public test::ServerTest {
 protected:
  // Names just the receiver. Who asks follows from the client that sends the request.
  static AddFriendReq Ask(const Player& other) {
    AddFriendReq request;
    request.mutable_commid()->set_touserid(other.GetUserId());
    return request;
  }
  static AddFriendResponseReq Answer(const Player& asker, int result) {
    AddFriendResponseReq request;
    request.mutable_commid()->set_touserid(asker.GetUserId());
    request.set_handleresult(result);
    return request;
  }
  static DeleteFriendReq Forget(const Player& other) {
    DeleteFriendReq request;
    request.mutable_commid()->set_touserid(other.GetUserId());
    return request;
  }
  // Returns the types of the notifications since the last call.
  static std::vector<int> TakeTypes(test::ServerClient& client) {
    // TakePushes hands over all pushes, so those of other events are lost here. A test that needs
    // one, such as the greeting below, must read it before calling this.
    std::vector<int> types;
    for (const auto& push : client.TakePushes()) {
      TipsComm tips;
      if (push.event() == "friend.notification" && tips.ParseFromString(push.data())) {
        types.push_back(tips.tipstype());
      }
    }
    return types;
  }
  using Types = std::vector<int>;
};

TEST_F(FriendshipTest, FriendsCanBeAddedAndRemoved) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  // Neither a request to oneself nor an answer to a request that was never made may have an
  // effect.
  ben.Send("friend.add", Ask(ben.player));
  ben.Send("friend.response", Answer(ann.player, Yes));  // Ann has not asked
  EXPECT_TRUE(TakeTypes(ben).empty());

  ann.Send("friend.add", Ask(ben.player));
  EXPECT_EQ(TakeTypes(ben), Types{1203});
  // A refusal is reported to both sides with the same type, and it must not prevent Ann from
  // asking again.
  ben.Send("friend.response", Answer(ann.player, No));
  EXPECT_EQ(TakeTypes(ben), Types{1202});
  EXPECT_EQ(TakeTypes(ann), Types{1202}) << "must notify Ann of the refusal";

  ann.Send("friend.add", Ask(ben.player));
  ben.TakePushes();
  ben.Send("friend.response", Answer(ann.player, Yes));
  // Accepting also sends a chat message in the name of the player who accepted. It is read before
  // TakeTypes, which would discard it.
  const auto greeting = ann.Get<MsgData>("im.msg.receive");
  EXPECT_EQ(greeting.sendid(), ben.player.GetUserId());
  EXPECT_EQ(greeting.recvid(), ann.player.GetUserId());
  EXPECT_EQ(TakeTypes(ben), (Types{1201, 1204}));
  EXPECT_EQ(TakeTypes(ann), Types{1204});
  EXPECT_TRUE(AreFriends(ann.player, ben.player) && AreFriends(ben.player, ann.player));

  // One side is enough to end a friendship, but the two players are told with different types,
  // 1205 and 1216.
  ann.Send("friend.delete", Forget(ben.player));
  EXPECT_EQ(TakeTypes(ann), Types{1205});
  EXPECT_EQ(TakeTypes(ben), Types{1216});
  EXPECT_FALSE(AreFriends(ann.player, ben.player) || AreFriends(ben.player, ann.player));
}

TEST_F(FriendshipTest, FriendsSeeNewNameAndTrophiesImmediately) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  AskToBeFriends(ann.player, ben.player);
  AskToBeFriends(ben.player, ann.player);
  // Returns the name and trophies that Ann was last told about Ben, such as "Bennie 30". Nothing
  // is cleared between the two calls, so this relies on Get finding the newest notification.
  const auto see = [&] {
    FriendAddedTips known;
    EXPECT_TRUE(known.ParseFromString(ann.Get<TipsComm>("friend.notification").detail()));
    return fmt::format("{} {}", known.friend_().frienduser().nickname(),
                       known.friend_().frienduser().pvpscore());
  };
  NicknameChangeReq request;
  request.set_nickname("Bennie");
  ben.Send("user.update.name", request);
  EXPECT_EQ(see(), "Bennie 0");
  Rewards won;
  AddReward(won, 601, 30);
  ChangeBalances(ben.player, won);
  EXPECT_EQ(see(), "Bennie 30");
}

// A player who was offline receives everything on return, even after a restart of the server.
TEST_F(FriendshipTest, OfflinePlayerReceivesRequestsLater) {
  // Only the id is kept, since Ann's player has to be found again in the restarted world.
  const std::string annId = Join("ann").player.GetUserId();
  Join("ben");
  Restart();
  test::ServerClient& ben = Join("ben");
  // Ann has not connected since the restart, so the request has to wait for her. The second
  // restart then checks that it was stored.
  ben.Send("friend.add", Ask(*world->players.Find(annId)));
  Restart();
  test::ServerClient& ann = Join("ann");
  ann.session.Begin();
  const auto sync = ann.Get<SyncFriendResp>("topic.friend.sync");
  ASSERT_EQ(sync.friendpmanagerequestlist_size(), 1);
  AddFriendResponseAllReq all;
  // One answer accepts all open requests at once. Ann gets two notices for it, and Ben finds the
  // new friend in his next sync.
  all.set_handleresult(Yes);
  ann.TakePushes();
  ann.Send("friend.response.all", all);
  EXPECT_EQ(TakeTypes(ann), (Types{1215, 1214}));
  test::ServerClient& later = Join("ben");
  later.session.Begin();
  EXPECT_EQ(later.Get<SyncFriendResp>("topic.friend.sync").friendinfolist_size(), 1);
}

TEST_F(FriendshipTest, FullFriendListRefusesRequests) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  const auto limit = static_cast<std::size_t>(GetSocialCfg().FriendCfg.FriendLimit);
  for (std::size_t i = 0; i < limit; ++i) {
    AskToBeFriends(ann.player, *world->players.Find(GetScriptedPlayers()[i].userId));
  }
  // Scripted players accept by themselves after a while, so Ann's list is not full before the
  // clock has moved.
  Advance(60);
  ASSERT_EQ(GetFriends(ann.player).size(), limit);
  ann.Send("friend.add", Ask(ben.player));
  // The two codes tell whose list is full: 1013 the asking player's own, 1014 that of the player
  // who was asked.
  EXPECT_EQ(ann.GetRefusal("friend.add"), 1013);
  ben.Send("friend.add", Ask(ann.player));
  EXPECT_EQ(ben.GetRefusal("friend.add"), 1014);
}

TEST_F(FriendshipTest, RepeatedFriendRequestsAreRateLimited) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  int received = 0;
  // Ben refuses at once each time, so no open request stands in the way of the next one. Of 60
  // requests in a minute, just three or four may reach him.
  for (int second = 0; second < 60; ++second) {
    ann.Send("friend.add", Ask(ben.player));
    received += static_cast<int>(std::ranges::count(TakeTypes(ben), 1203));
    ben.Send("friend.response", Answer(ann.player, No));
    Advance(1);
  }
  EXPECT_GE(received, 3);
  EXPECT_LE(received, 4);
  // This request falls into the pause, so it is held back and delivered once while the next minute
  // passes.
  ann.Send("friend.add", Ask(ben.player));
  Advance(60);
  EXPECT_EQ(std::ranges::count(TakeTypes(ben), 1203), 1) << "must deliver the delayed request";
}

// A program can create many accounts, but none of them has raced.
TEST_F(FriendshipTest, FullRequestListAdmitsPlayersWhoHaveRaced) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  Rewards won;
  // Trophies (601) are what tells Ben apart from the accounts of the flood, which have none.
  AddReward(won, 601, 30);
  ChangeBalances(ben.player, won);
  const int limit = GetSocialCfg().FriendCfg.FriendLimit;
  // Each call adds as many requests as the list can hold. One flood comes before Ben's request and
  // one after it, so he must be admitted to a full list and then keep his place.
  const auto flood = [&](const char* name) {
    for (int i = 0; i < limit; ++i)
      AskToBeFriends(Join(fmt::format("{} {}", name, i)).player, ann.player);
  };
  flood("early");
  ben.Send("friend.add", Ask(ann.player));
  EXPECT_EQ(ben.GetRefusal("friend.add"), 0);
  flood("late");
  ann.session.Begin();
  const auto sync = ann.Get<SyncFriendResp>("topic.friend.sync");
  EXPECT_EQ(sync.friendpmanagerequestlist_size(), limit);
  EXPECT_EQ(std::ranges::count(sync.friendpmanagerequestlist(), ben.player.GetUserId(),
                               &FriendRequest::fromuserid),
            1);
}

TEST_F(FriendshipTest, OnlyScriptedPlayersSendAutomaticRequests) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  // Goes through an hour in steps of a minute. Scripted players must send requests by themselves
  // in that time, but never in the name of Ben, who is a real player.
  for (int minute = 0; minute < 60; ++minute) Advance(60);
  EXPECT_FALSE(AreFriends(ann.player, ben.player));
  ann.session.Begin();
  const auto sync = ann.Get<SyncFriendResp>("topic.friend.sync");
  EXPECT_GT(sync.friendpmanagerequestlist_size(), 0) << "scripted players must send requests";
  for (const FriendRequest& request : sync.friendpmanagerequestlist()) {
    EXPECT_NE(request.fromuserid(), ben.player.GetUserId());
  }
}

TEST_F(FriendshipTest, PlayersAreFoundByNameIdAndClass) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  NicknameChangeReq name;
  using namespace std::string_literals;
  // Refused are a name that is too short, one that is too long, blanks, characters that show
  // nothing, a line break, a zero byte and a mark that reverses the text direction. The suffix s
  // keeps the zero byte, where a plain literal would end after "Ann".
  for (const std::string& refused :
       {"Bo"s, "Bartholomew the Great"s, "    "s, "\u200B\u200B\u3164\u2800"s, "Ann\nBen"s,
        "Ann\0Ben"s, "\u202EannA"s}) {
    name.set_nickname(refused);
    ben.Send("user.update.name", name);
    EXPECT_EQ(ben.GetRefusal("user.update.name"), 400);
    ben.TakePushes();
  }
  // The astronaut is made of two emoji with an invisible joiner between them, so a ban on
  // invisible characters must not cover it.
  name.set_nickname("Ёж 👩‍🚀❤️");
  ben.Send("user.update.name", name);
  EXPECT_EQ(ben.Get<UserInfo>("user.update.name").nickname(), "Ёж 👩‍🚀❤️");

  GetUsersReq request;
  request.mutable_pagination()->set_shownumber(10);
  const auto find = [&](const std::string& text) {
    request.set_content(text);
    ann.Send("user.info", request);
    return ann.Get<GetUsersResp>("user.info");
  };
  // The search must ignore case outside ASCII too: the name begins with a capital Ё, the searched
  // text with a small one.
  EXPECT_EQ(find("ёж").userlist(0).user().userid(), ben.player.GetUserId());
  EXPECT_EQ(find(ben.player.GetUserId()).userlist_size(), 1);
  EXPECT_EQ(find("Player_" + ben.player.GetUserId()).userlist_size(), 1) << "as shown without name";
  // More players than fit may match, and the answer stops at the 10 that were asked for.
  EXPECT_EQ(find("muffin").userlist_size(), 10);
  EXPECT_EQ(find("nobody of that name").userlist_size(), 0);

  ann.Send("user.recommend", request);
  const auto suggested = ann.Get<GetUsersResp>("user.recommend");
  ASSERT_EQ(suggested.userlist_size(), 10);
  // A real player must be suggested before the scripted ones.
  EXPECT_EQ(suggested.userlist(0).user().userid(), ben.player.GetUserId());
}

TEST_F(FriendshipTest, FriendsAreNotifiedOfOnlineStatus) {
  test::ServerClient& ann = Join("ann");
  Player& ben = Join("ben").player;
  AskToBeFriends(ann.player, ben);
  AskToBeFriends(ben, ann.player);
  // Lets the notices about Ben coming online go out first, so they can be cleared and not be
  // mistaken for the one about his leaving.
  Advance(2);
  ann.TakePushes();
  // Removes the client that joined last, which is Ben's, and so takes him offline. His Player
  // stays in the world, so the reference remains usable.
  clients.pop_back();
  Advance(2);
  UserWatchlistTips states;
  states.ParseFromString(ann.Get<TipsComm>("user.status.notification").detail());
  EXPECT_EQ(states.userwatchlist(0).userid(), ben.GetUserId());
  EXPECT_EQ(states.userwatchlist(0).onlinestatus(), 0);
}

// As after a restart of the server.
TEST_F(FriendshipTest, FriendsWhoConnectTogetherSeeEachOther) {
  Player &ann = Join("ann").player, &ben = Join("ben").player;
  AskToBeFriends(ann, ben);
  AskToBeFriends(ben, ann);
  Restart();
  // Both connect before the clock moves, so Ann begins when Ben is not there yet. She must still
  // learn that he is online.
  for (const char* name : {"ann", "ben"}) Join(name).session.Begin();
  Advance(2);
  for (const test::ServerClient& client : clients) {
    const auto states = client.Get<SyncUserStatusResp>("user.status.boot.sync");
    ASSERT_EQ(states.userwatchlist_size(), 1);
    EXPECT_EQ(states.userwatchlist(0).onlinestatus(), 1);
  }
}

}  // namespace
}  // namespace racer::server
