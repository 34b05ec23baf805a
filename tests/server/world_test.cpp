/*
 * Plays through server features as clients see them: a test joins with a device name, sends
 * requests or changes the player directly, and then compares events, balances and stored
 * documents. Joining again under the same name returns to the same player. Advance moves the
 * server's time and Restart reloads the world, so daily limits, the deletion of inactive players
 * and saving can be tested without waiting. TakeEvents also empties the list of events, so calling
 * it first prepares a later comparison.
 */
#include <boost/json.hpp>
#include <chrono>
#include <ctime>

#include "proto/sync.pb.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/races/league.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using Strings = std::vector<std::string>;

constexpr int Coin = 201, Experience = 501, Trophy = 601, Animal = 802, Skin = 8020132;

class WorldTest : public test::ServerTest {};

Rewards Make(std::initializer_list<std::pair<int, std::int64_t>> items) {
  Rewards rewards;
  for (const auto& [id, count] : items) AddReward(rewards, id, count);
  return rewards;
}

TEST_F(WorldTest, SendsRewardsInOrderThatScreensNeed) {
  test::ServerClient& client = Join();
  const std::int64_t coins = GetBalance(client.player, Coin);
  Grant(client.player, Make({{Coin, 10}, {Animal, 2}, {Skin, 1}}), net::ItemChangeType::MailType);
  const auto change = client.Get<ItemChangeResp>("game.item.change");
  const auto athletes = client.Get<AthleteInfoResp>("game.athlete.info.change");
  EXPECT_EQ(client.TakeEvents(), (Strings{"game.athlete.info.change", "game.athlete.info.change",
                                          "game.item.sync", "game.item.change"}));
  // Two animals of the same kind are two entries with ids of their own, not one entry with a count
  // of 2, so three rewards make four changes: coins, two animals and the skin.
  ASSERT_EQ(change.changes_size(), 4);
  EXPECT_EQ(change.changes(2).itemid(), athletes.athleteinfo(0).id());
  EXPECT_EQ(athletes.athleteinfo(0).athletebasicinfo().modelid(), Animal);
  EXPECT_GT(athletes.athleteinfo(0).athletebasicinfo().combatpower(), 0);

  // The player owns coins + 10, so this charge is one coin short and must take nothing, not even
  // the skin that the player could pay. The check after the restart finds the skin still there.
  EXPECT_FALSE(Charge(client.player, Make({{Skin, 1}, {Coin, coins + 11}})));
  EXPECT_TRUE(client.TakeEvents().empty());
  EXPECT_TRUE(Charge(client.player, Make({{Coin, coins + 10}})));
  EXPECT_EQ(client.TakeEvents(), Strings{"game.item.sync"});

  Restart();
  Player& player = Join().player;
  EXPECT_EQ(GetBalance(player, Coin), 0);
  EXPECT_EQ(GetBalance(player, Skin), 1);
  EXPECT_EQ(GetPush(player, Events::AthSync).athleteinfo_size(), 3);
}

TEST_F(WorldTest, OfflinePlayersReceiveLimitedLikes) {
  Player& owner = Join("owner").player;
  clients.clear();
  HomePraiseReq like;
  like.set_praiseuserid(owner.GetUserId());
  // The second like from the same device adds nothing, so three requests make two likes. The owner
  // is offline by now because the clients were cleared.
  for (const char* device : {"friend", "friend", "other"}) Join(device).Send("home.praise", like);
  EXPECT_EQ(GetUserInfo(owner).ext(), R"({"PraiseNum":2})");

  // A player can like each home once, and twenty homes a day.
  test::ServerClient& fan = Join("fan");
  const ScriptedPlayer& best = GetScriptedPlayers()[0];
  const auto getLikes = [&] {
    const std::string text = GetUserInfo(*world->players.Find(best.userId)).ext();
    return boost::json::parse(text).at("PraiseNum").as_int64();
  };
  const std::int64_t before = getLikes();
  // These twenty likes go to players 1 to 20 and use up the day's limit, so the next one, for
  // player 0, must fail until a day of 86400 seconds has passed.
  for (int i = 1; i <= 20; ++i) {
    like.set_praiseuserid(GetScriptedPlayers()[i].userId);
    fan.Send("home.praise", like);
  }
  like.set_praiseuserid(best.userId);
  fan.Send("home.praise", like);
  EXPECT_EQ(getLikes(), before);
  Advance(86400);
  fan.Send("home.praise", like);
  EXPECT_EQ(getLikes(), before + 1);
}

TEST_F(WorldTest, RepeatedActionsCountOnce) {
  test::ServerClient &owner = Join("owner"), &fan = Join("fan");
  HomePraiseReq like;
  HomeCancelPraiseReq unlike;
  AthleteWearClothesReq clothes;
  like.set_praiseuserid(owner.player.GetUserId());
  unlike.set_praiseuserid(owner.player.GetUserId());
  clothes.set_athleteid(103);
  clothes.set_skinid(GetPush(fan.player, Events::AthSync).athleteinfo(0).skinid());
  // Liking again after taking the like back must not count as another deed. The clothes carry a
  // skin from the player's own athlete data, and wearing it must not count as dressing.
  for (int i = 0; i < 5; ++i) {
    fan.Send("home.praise", like);
    fan.Send("home.cancel.praise", unlike);
    fan.Send("athlete.wear.clothes", clothes);
  }
  const auto& deeds = GetState<NumbersById>(fan.player, "deeds");
  EXPECT_EQ(deeds.at("like"), 1);
  EXPECT_FALSE(deeds.contains("dress"));
}

constexpr SocketEvent<Empty, No> Breaks{"test.breaks"}, BreaksLate{"test.breaks.late"};
const Route breaks(
    Breaks, +[](Player&) { throw std::runtime_error("a feature fails"); });
// Grants before it throws, so the client already has an answer when the failure comes and must not
// get a refusal as well. The plus sign turns the lambda into a plain function pointer.
const Route breaksLate(
    BreaksLate, +[](Player& player) {
      Grant(player, Make({{Coin, 10}}), net::ItemChangeType::MailType);
      throw std::runtime_error("a feature fails");
    });

TEST_F(WorldTest, FailedRequestsAreRefusedUnlessAnswered) {
  test::ServerClient& client = Join();
  client.Send("test.breaks");
  client.Send("test.unknown");
  // The raw request goes past the client's Send because its data, the byte 0xff, is valid in
  // neither UTF-8 nor JSON.
  client.session.Receive([] {
    Req request;
    request.mutable_sendmsgreq()->set_event("shop.buy");
    request.mutable_sendmsgreq()->set_data("\xff");
    return request.SerializeAsString();
  }());
  for (const char* event : {"test.breaks", "test.unknown", "shop.buy"})
    EXPECT_EQ(client.GetRefusal(event), NotPossible) << event;
  client.TakeEvents();
  client.Send("test.breaks.late");
  EXPECT_EQ(client.TakeEvents(), (Strings{"game.item.sync", "game.item.change"}));
}

TEST_F(WorldTest, DeletedPlayerCannotPlay) {
  test::ServerClient& client = Join();
  // Leaves traces of the player in the item ranking, the league and the stored pushes; deletion
  // must clear them from each place checked below.
  ChangeBalances(client.player, Make({{Trophy, 50}}));
  AddLeagueStars(client.player, 100'000);
  client.player.PushNumberedBytes(Topic_Chat, Events::ImMsgReceive, "a letter");
  world->players.Delete(client.player.GetToken());
  client.TakeEvents();
  client.Send("home.pull.stranger.list");
  client.Send("arena.refresh.list");
  EXPECT_TRUE(client.TakeEvents().empty());
  world->Save();
  EXPECT_TRUE(
      world->players.ReadDocument(client.player.GetUserId()).at("state").as_object().empty());
  EXPECT_TRUE(world->store.GetNames("pushes").empty());
  for (const std::string& name : world->store.GetNames(Ranking::Kind))
    EXPECT_EQ(world->GetRanking(name).GetRank(client.player.GetUserId()), 0u) << name;
}

TEST_F(WorldTest, InactivePlayersAreDeletedAndCanReturn) {
  const std::string token = Join("visitor").player.GetToken();
  Join("visitor").session.Begin();
  ChangeBalances(Join("racer").player, Make({{Experience, 10}, {Trophy, 30}}));
  const std::string racer = Join("racer").player.GetUserId();
  Advance(100.0 * Day);
  Restart();
  world->Save();
  EXPECT_EQ(world->store.GetNames("players"), Strings{racer});
  EXPECT_EQ(GetBalance(Join("racer").player, Trophy), 30);

  // The old token is enough to come back: looking it up after the deletion yields a player again,
  // with athletes to start with.
  Player* const visitor = world->players.FindByToken(token);
  ASSERT_TRUE(visitor);
  test::ServerClient& back = clients.emplace_back(*visitor);
  back.session.Begin();
  EXPECT_GT(back.Get<AthleteInfoResp>("game.athlete.info.sync").athleteinfo_size(), 0);
}

// Measures the most frequent requests: a page deep in the ranking, and the player's own rank.
TEST_F(WorldTest, LargeRankingsAnswerQuickly) {
  Player& player = Join().player;
  Ranking& ranking = GetItemRanking(*world, Trophy);
  EXPECT_GT(ranking.GetCount(), 10'000u);
  constexpr int Times = 40;
  const std::clock_t start = std::clock();
  for (int i = 1; i <= Times; ++i) {
    ChangeBalances(player, Make({{Trophy, 50}}));
    const std::size_t rank = ranking.GetRank(player.GetUserId());
    // Finds the page of 50 around the player: rank 10,003 gives 10,003 - 3 + 1 = 10,001, so rows
    // 10,001 to 10,050.
    const auto rows = ranking.GetRows(rank - rank % 50 + 1, 50);
    for (const Ranking::Row& row : rows) {
      EXPECT_EQ(GetUserInfo(*world->players.Find(row.id)).pvpscore(), row.score);
    }
    world->Save();
  }
  const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
  EXPECT_EQ(ranking.GetRows(1, 1)[0].id, GetScriptedPlayers()[0].userId);
  EXPECT_LT(seconds / Times, 0.1);
}

}  // namespace
}  // namespace racer::server
