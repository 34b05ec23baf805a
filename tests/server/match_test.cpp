/*
 * Plays races from the match request to the result and checks what they cost, pay and leave
 * behind. Match sends the request, and Run then steps the battles frame by frame, so matchmaking
 * and races progress just as far as a test lets them. About 30 frames after a request the player's
 * StoredRace names a room, which FindRoom looks up, and 2000 more are enough to finish the race.
 * Several tests edit the player's stored pushes directly to set up athletes or trophies.
 */
#include "engine/data/json.h"
#include "proto/battle_request.pb.h"
#include "proto/match.pb.h"
#include "proto/message.pb.h"
#include "server/battle/battles.h"
#include "server/battle/lineup.h"
#include "server/battle/match_requests.h"
#include "server/battle/stored_race.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int GoldWhistle = 10122;

class MatchTest : public test::ServerTest {
 protected:
  // The balance is read after the gift, so tests can compare with `had` whatever a new player
  // starts with.
  MatchTest() : client(Join()) {
    world->baseUrl = "http://server";
    client.session.Begin();
    Rewards whistles;
    AddReward(whistles, GoldWhistle, 2);
    ChangeBalances(client.player, whistles);
    had = CountWhistles();
  }
  std::int64_t CountWhistles() { return GetBalance(client.player, GoldWhistle); }
  struct Choice {
    int item;
    std::int64_t count;
  };
  // Repeated items stay separate entries, which the overflow case in
  // InvalidItemSelectionsAreRefused needs. Earlier events are taken first, so that what a test
  // reads afterwards comes from this request.
  void Match(const std::vector<Choice>& choice) {
    PvpSingleMatchReq request;
    for (const auto& [item, count] : choice) {
      request.add_selectitems()->set_itemid(item);
      request.mutable_selectitems()->rbegin()->set_itemcnt(count);
    }
    client.TakeEvents();
    client.Send("pvp.match", request);
  }
  void Match(int whistles) { Match({{GoldWhistle, whistles}}); }
  void Run(int frames) {
    for (int frame = 0; frame < frames; ++frame) world->battles->Advance();
  }

  // An empty room id means that the player has no race.
  bool HasRace() { return !StoredRace::Read(client.player).plan.roomId.empty(); }
  // The result can be null if the room is not known, so tests that use it at once must have run
  // enough frames before.
  std::shared_ptr<BattleRoom> FindRoom() {
    return world->battles->Find(client.player, StoredRace::Read(client.player).plan.roomId);
  }
  // Returns a room in which the athletes are already running.
  std::shared_ptr<BattleRoom> Race() {
    // One golden whistle is spent here, which tests that count items or whistles must include.
    Match(1);
    Run(30);
    auto room = FindRoom();
    while (room->GetRace().GetFrameId() < 200) Run(1);
    return room;
  }
  // The room receives raw bytes, so the values are packed twice: first as the data of a message,
  // then the message itself.
  static void SendInput(BattleRoom& room, const char* event, std::initializer_list<int> values) {
    request::General wish;
    for (const int value : values) wish.add_values(value);
    proto::Msg frame;
    frame.set_event(event);
    frame.set_data(wish.SerializeAsString());
    room.Receive(frame.SerializeAsString());
  }

  test::ServerClient& client;
  std::int64_t had = 0;
};

TEST_F(MatchTest, ItemsArePaidUnlessMatchmakingIsCanceled) {
  Match(1);
  EXPECT_EQ(CountWhistles(), had - 1);
  client.Send("pvp.match.cancel", PvpSingleMatchReq());
  EXPECT_EQ(CountWhistles(), had);

  Match(1);
  Run(60);  // the race has begun without the player
  client.Send("pvp.match.cancel", PvpSingleMatchReq());
  EXPECT_EQ(CountWhistles(), had);

  Match(1);
  Run(30);
  // Connecting is what makes canceling too late. The race above was 60 frames old and still
  // refunded, because the player had not joined it.
  FindRoom()->Connect(this, {});
  client.Send("pvp.match.cancel", PvpSingleMatchReq());  // too late
  EXPECT_EQ(CountWhistles(), had - 1);
}

TEST_F(MatchTest, RestartEndsMatchmakingAndRefundsItems) {
  Match(1);
  // The new object knows none of the old rooms, while the player's stored race remains, as after a
  // restart of the server.
  world->battles = std::make_unique<Battles>(*world);
  world->battles->OnGameRestarted(client.player);
  EXPECT_EQ(CountWhistles(), had);
  EXPECT_FALSE(HasRace());
}

TEST_F(MatchTest, InvalidItemSelectionsAreRefused) {
  constexpr std::int64_t Most = std::numeric_limits<std::int64_t>::max();
  constexpr int Coin = 201;
  const std::int64_t coins = GetBalance(client.player, Coin);
  // Most + Most + 2 is 2^64, which wraps to 0 in 64 bits, so a plain sum would make the fourth
  // selection look free. The last one is refused because coins cannot be brought to a race.
  for (const std::vector<Choice>& choice :
       {std::vector<Choice>{{GoldWhistle, had + 1}},
        {{GoldWhistle, 0}},
        {{GoldWhistle, -1}},
        {{GoldWhistle, Most}, {GoldWhistle, Most}, {GoldWhistle, 2}},
        {{Coin, 1}}}) {
    Match(choice);
    EXPECT_NE(client.GetRefusal("pvp.match"), 0);
    EXPECT_EQ(CountWhistles(), had);
  }
  Rewards costs;  // their sum overflows to what the player has
  // The counts add up to 2^64 + coins, which wraps to exactly the coins that the player has.
  // Charge must notice this and take nothing.
  for (const std::int64_t count : {Most, Most, std::int64_t{2} + coins}) {
    costs.Add()->set_itemid(Coin);
    costs.rbegin()->set_itemcnt(count);
  }
  EXPECT_FALSE(Charge(client.player, costs));
  EXPECT_EQ(GetBalance(client.player, Coin), coins);
}

TEST_F(MatchTest, PlayerIsInOneRaceAtATime) {
  constexpr int Trophy = 601, Start = 40;
  Rewards trophies;
  AddReward(trophies, Trophy, 1000);
  ChangeBalances(client.player, trophies);
  const std::int64_t before = GetBalance(client.player, Trophy);
  Match(1);
  Run(Start);
  // The player has to be in the first race, because a match that was not joined could still be
  // canceled without loss.
  FindRoom()->Connect(this, {});
  Match(1);
  Run(Start);
  const std::int64_t after = GetBalance(client.player, Trophy);
  EXPECT_LT(after, before) << "must take trophies for the abandoned race";
  int results = 0;
  // Runs long enough for both races to end. The abandoned one must not report a second result.
  for (int frame = 0; frame < 3000; ++frame) {
    Run(1);
    for (const auto& push : client.TakePushes()) results += push.event() == "game.pvp.finish";
  }
  EXPECT_EQ(results, 1);
}

TEST_F(MatchTest, OnlyEffectiveWhistlesCount) {
  const auto room = Race();
  // The inputs arrive without a frame between them, so the room must count one whistle, not 500.
  for (int i = 0; i < 500; ++i) SendInput(*room, "manual.speed.up", {0, 4, 1});
  Run(10);
  EXPECT_EQ(room->GetWhistles(), 1);
}

TEST_F(MatchTest, SpentGemsBuyNothingDuringRace) {
  constexpr int Gem = 901, Rocket = 122, Price = 8;
  Rewards change;
  // Adds the difference to the wanted balance: with 50 gems, 16 - 50 = -34 leaves the price of two
  // rockets. The rockets are brought to 0 in the same way, so that using one means buying it.
  AddReward(change, Gem, 2 * Price - GetBalance(client.player, Gem));
  AddReward(change, Rocket, -GetBalance(client.player, Rocket));
  ChangeBalances(client.player, change);
  const auto room = Race();
  SendInput(*room, "item.release.v2", {Rocket, 4});
  EXPECT_EQ(GetBalance(client.player, Gem), Price) << "must charge the gems immediately";
  Rewards rest;
  AddReward(rest, Gem, Price);
  // Spends the remaining 8 gems outside the race. The room must look at the real balance when the
  // second rocket is requested, not at what was left after the first.
  ASSERT_TRUE(Charge(client.player, rest));
  // Becomes true once the first rocket no longer blocks the runner. If it is still true right
  // after the second request, no rocket was given.
  const auto count = [&] { return room->GetRace().FindRunner(4)->CanTakeMore(Rocket); };
  while (!count()) Run(1);
  SendInput(*room, "item.release.v2", {Rocket, 4});
  EXPECT_TRUE(count()) << "must not give an item without payment";
}

TEST_F(MatchTest, RaceContinuesIdenticallyAfterRestart) {
  Match(1);
  Run(30);
  const RoomPlan plan = FindRoom()->plan;
  // Built from the same plan but not affected by the restart, it shows how the race would have
  // gone.
  BattleRoom untouched(plan, {});
  Restart();
  const auto room = world->battles->Find(Join().player, plan.roomId);
  ASSERT_TRUE(room);
  EXPECT_EQ(engine::WriteJson(room->plan), engine::WriteJson(plan));
  const auto run = [](BattleRoom& race) {
    // The frame number is beyond the end of a race, so the race is played out at once. Comparing
    // the serialized results then covers their whole content.
    race.SkipTo(std::numeric_limits<int>::max());
    response::InitRoomInfo result;
    race.GetRace().Describe(result);
    std::vector<std::string> results{result.SerializeAsString()};
    for (const auto& finish : race.GetRace().GetFinishes())
      results.push_back(finish.SerializeAsString());
    return results;
  };
  EXPECT_EQ(run(*room), run(untouched));
}

TEST_F(MatchTest, UnrestorableRaceIsDroppedAfterRestart) {
  Match(1);
  Run(30);
  // Of gives access to the stored state itself, so the next Begin meets a race that it can neither
  // find nor rebuild.
  RoomPlan& plan = StoredRace::Of(client.player).plan;
  plan.roomId = "of an earlier server";
  plan.mapId = 1;  // which no longer exists
  client.session.Begin();
  EXPECT_FALSE(HasRace());
  // The dropped race must disturb neither the next frame nor a new match.
  Run(1);
  Match(1);
  Run(30);
  EXPECT_TRUE(HasRace());
}

// An athlete of power 500 wins or loses several races in a row. A weaker one wins once and loses
// once.
TEST_F(MatchTest, RivalsFollowResultsAndHavePowerOnTicket) {
  constexpr int Power = 500, Unbeatable = 500'000, Hopeless = 100;
  // This is a reference, so it shows the offer as it is after each race. The lambda therefore
  // copies the number to `told` before the race starts.
  const auto& offers = GetPush(client.player, Events::PvpMapScenesSync);
  const auto race = [&](int stat, int power = Power) {
    auto& athlete = *GetPush(client.player, Events::AthSync).mutable_athleteinfo(0);
    for (auto& entry : *athlete.mutable_athletebasicinfo()->mutable_statscurrmap())
      entry.set_value(stat);
    // Combat power is kept in hundredths: 500 is stored as 50'000 and divided by 100.0 again
    // below.
    athlete.mutable_athletebasicinfo()->set_combatpower(100 * power);
    const int told = offers.matchinfo(0).recommendpower();
    // No items are brought, so the many races do not run out of whistles.
    Match(std::vector<Choice>());
    Run(30);
    for (const Entrant& entrant : FindRoom()->plan.entrants) {
      const double rival = entrant.athlete.athletebasicinfo().combatpower() / 100.0;
      // The rivals' power must lie between 0.78 and 1.12 of the number on the ticket, for example
      // 390 to 560 for 500.
      if (!entrant.hasPlayer) EXPECT_NEAR(rival / told, 0.95, 0.17);
    }
    Run(2000);
    return offers.matchinfo(0).recommendpower() - told;
  };
  // Seven wins raise the recommendation up to the power of the athlete, 500, where the eighth win
  // adds nothing. An athlete of power 100 gains nothing by winning and loses 500 / 10 = 50 by a
  // defeat. Further defeats stop at the value that belongs to the player's trophies.
  for (int win = 1; win <= 7; ++win) EXPECT_GT(race(Unbeatable), 0) << win;
  EXPECT_EQ(offers.matchinfo(0).recommendpower(), Power);
  EXPECT_EQ(race(Unbeatable), 0);
  EXPECT_EQ(race(Unbeatable, Power / 5), 0) << "must not gain from a weak athlete";
  EXPECT_EQ(race(Hopeless, Power / 5), -Power / 10) << "must not gain from a weak athlete";
  for (int defeat = 0; defeat < 5; ++defeat) race(Hopeless);
  EXPECT_EQ(offers.matchinfo(0).recommendpower(),
            GetRecommendedPower(GetBalance(client.player, core::ResType::Trophy)));
}

// The player brings a golden whistle, uses a rocket, and buys another during the race.
TEST_F(MatchTest, TasksCountAllItems) {
  constexpr int Gem = 901, Rocket = 122;
  Rewards change;
  AddReward(change, Gem, 100);
  // Leaves exactly one rocket, so the second must be bought with gems. With the whistle from Race,
  // that makes three items.
  AddReward(change, Rocket, 1 - GetBalance(client.player, Rocket));
  ChangeBalances(client.player, change);
  const auto room = Race();
  for (int rocket = 0; rocket < 2; ++rocket) {
    SendInput(*room, "item.release.v2", {Rocket, 4});
    while (!room->GetRace().FindRunner(4)->CanTakeMore(Rocket)) Run(1);
  }
  Run(2000);
  EXPECT_EQ(ReadState<NumbersById>(client.player, "deeds").at("item"), 3);
}

// The player has lost all trophies since.
TEST_F(MatchTest, TracksStayOpen) {
  constexpr struct {
    int bestTrophies, lastTrack;
  } Cases[] = {{0, 103}, {164, 103}, {165, 202}, {1700, 1002}};
  RoomPlan race;
  race.entrants.emplace_back().hasPlayer = true;
  for (const auto& [bestTrophies, lastTrack] : Cases) {
    GetPush(client.player, Events::PvPInfoSync).set_seasonmaxtrophy(bestTrophies);
    int last = 0;
    // One offer may show a lower track, so the highest of 200 stands for the last open one. The
    // cases 164 and 165 lie on both sides of a limit.
    for (int i = 0; i < 200; ++i) {
      OfferNextRace(client.player, race, false);
      last = std::max(last, GetPush(client.player, Events::PvpMapScenesSync).matchinfo(0).mapid());
    }
    EXPECT_EQ(last, lastTrack) << bestTrophies;
  }
}

TEST_F(MatchTest, TraitEarnsMoreCoins) {
  constexpr int LuckyPaw = 1926, Coin = 201;
  const auto race = [&](int trait) {
    auto& athlete = *GetPush(client.player, Events::AthSync).mutable_athleteinfo(0);
    athlete.mutable_athletebasicinfo()->clear_traitmap();
    // A key of 0 stands for no trait.
    athlete.mutable_athletebasicinfo()->add_traitmap()->set_key(trait);
    for (auto& entry : *athlete.mutable_athletebasicinfo()->mutable_statscurrmap())
      entry.set_value(500'000);  // wins
    Match(std::vector<Choice>());
    // 30 frames for the matchmaking and 2000 for the race.
    Run(2030);
    const auto result = client.Get<PvpFinishResp>("game.pvp.finish");
    std::map<std::string, double> coins;  // by reason
    for (const FinishRwdSource& source : result.pvpfinish().finishrwdsource())
      if (source.rwdinfo().itemid() == Coin)
        coins[source.namekey()] = static_cast<double>(source.rwdinfo().itemcnt());
    return coins;
  };
  Rewards trophies;
  AddReward(trophies, core::ResType::Trophy, 700);  // enough for the league bonus
  ChangeBalances(client.player, trophies);
  // The result is ignored. The race gives both measured races a win before them, so that each can
  // bring a streak bonus.
  race(0);
  auto usual = race(0), lucky = race(LuckyPaw);
  for (const char* reason : {"rwd_rank", "rwd_league", "rwd_streak"}) {
    EXPECT_GT(usual[reason], 0);
    // The tolerance allows for rounding to whole coins: 205 usual coins become 225.5, so 225 and
    // 226 both pass.
    EXPECT_NEAR(lucky[reason], 1.1 * usual[reason], 0.5) << reason;
  }
}

// After two races, the player knows the presentation, so most of it is skipped.
TEST_F(MatchTest, ThirdRaceSkipsPresentation) {
  std::vector<int> firstFrames;
  for (int race = 0; race < 3; ++race) {
    client.Send("pvp.match", PvpSingleMatchReq());
    for (int frame = 0; frame < 30; ++frame) world->battles->Advance();
    // Read while the race is still stored, before the loop below finishes it.
    firstFrames.push_back(StoredRace::Read(client.player).plan.firstFrame);
    for (int frame = 0; frame < 2000; ++frame) world->battles->Advance();
  }
  // The third race starts 60 frames later than the first two.
  EXPECT_EQ(firstFrames, (std::vector<int>{1, 1, 61}));
}

}  // namespace
}  // namespace racer::server
