/*
 * Sends training requests as a client and checks the reply, the order of the events received and
 * what the player's data holds afterwards. The helpers prepare athletes and balances directly on
 * the player, without requests. TakeEvents hands over the events so far and empties the list, so
 * calling it just before Send leaves only what that request caused. Get and GetRefusal don't
 * remove events from that list.
 */
#include <boost/json.hpp>

#include "app/sample_player.h"
#include "proto/sync.pb.h"
#include "server/athletes.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using Strings = std::vector<std::string>;

constexpr int Milk = 101, TrainingCoin = 401, Cat = 202, Pig = 1302;

class TrainingTest : public test::ServerTest {
 protected:
  static void Give(Player& player, std::initializer_list<std::pair<int, std::int64_t>> items) {
    Rewards rewards;
    for (const auto& [id, count] : items) AddReward(rewards, id, count);
    ChangeBalances(player, rewards);
  }
  // Returns a copy, so changes reach the player only through StoreAthlete. An unknown id throws.
  static AthleteInfo Find(Player& player, int id) { return FindAthlete(player, id).value(); }
  static void SetStar(Player& player, int id, int star) {
    AthleteInfo athlete = Find(player, id);
    athlete.mutable_athletebasicinfo()->set_star(star);
    // Stats depend on the star, so they must be recomputed before storing, or the athlete would
    // keep the values of its old star.
    UpdateStats(athlete);
    StoreAthlete(player, athlete);
  }
};

TEST_F(TrainingTest, LevelsCostShownPriceAndReportGain) {
  test::ServerClient& client = Join();
  const int id = AddAthlete(client.player, Cat);
  SetStar(client.player, id, 2);
  // Adding the difference to the current balance makes it exactly 21, the price of one level, so
  // the second request below finds nothing left.
  Give(client.player, {{Milk, 21 - GetBalance(client.player, Milk)}});
  client.TakeEvents();
  const int before = Find(client.player, id).athletebasicinfo().combatpower();
  AthleteUpgradeLvReq request;
  request.set_athleteid(id);
  client.Send("athlete.upgrade.lv.v3", request);
  const auto result = client.Get<AthleteUpgradeLvResp>("game.athlete.upgrade.lv.result");
  // The screen reads the athlete when the result arrives, so the athlete must come first.
  EXPECT_EQ(client.TakeEvents(), (Strings{"game.item.sync", "game.athlete.upgrade.lv.v3",
                                          "game.athlete.upgrade.lv.result"}));
  EXPECT_EQ(GetBalance(client.player, Milk), 0);  // 105 percent of 20
  EXPECT_EQ(Find(client.player, id).lv(), 2);
  int rise = 0;
  ASSERT_EQ(result.upstatsvaluemap_size(), 3);
  // The rating must grow by the sum of the three reported gains: 5, 3 and 4 would raise it by 12.
  for (const Int32Entry& stat : result.upstatsvaluemap()) rise += stat.value();
  for (const Int32Entry& grade : result.upstatslvmap()) {
    EXPECT_TRUE(grade.value() >= 1 && grade.value() <= 4);
  }
  EXPECT_EQ(Find(client.player, id).athletebasicinfo().combatpower(), before + rise);

  client.Send("athlete.upgrade.lv.v3", request);
  EXPECT_NE(client.GetRefusal("athlete.upgrade.lv.v3"), 0);
  EXPECT_EQ(Find(client.player, id).lv(), 2);
}

// An earlier version gave the pig more power and less speed. Its rating was the same.
TEST_F(TrainingTest, OldAthletesGetCurrentStats) {
  Join().session.Begin();
  Player& player = clients.back().player;
  const int id = AddAthlete(player, Pig);
  const AthleteInfo current = Find(player, id);
  AthleteInfo old = current;
  auto& stats = *old.mutable_athletebasicinfo()->mutable_statscurrmap();
  // Moving 900 between two stats keeps their sum, and the stored rating stays untouched. Comparing
  // ratings alone would therefore not reveal the old values.
  stats[0].set_value(stats[0].value() - 900);
  stats[1].set_value(stats[1].value() + 900);
  StoreAthlete(player, old);
  Restart();
  Join().session.Begin();
  EXPECT_EQ(Find(clients.back().player, id).SerializeAsString(), current.SerializeAsString());
}

TEST_F(TrainingTest, NewAthletesHaveNoCareer) {
  Player& player = Join().player;
  const int former = AddAthlete(player, Cat);
  AddToCareer(player, former, 1, 900);
  RemoveAthletes(player, std::vector{former});
  // If the new athlete gets the id freed by the removal, a leftover career would appear as its
  // own.
  const int id = AddAthlete(player, Pig);
  const auto& careers = GetPush(player, Events::AthCareerSync).careerstatistical();
  EXPECT_EQ(std::ranges::count(careers, id, &CareerStatistical::id), 0);
}

TEST_F(TrainingTest, StarUpFollowsChanceAndConsumesPartners) {
  test::ServerClient& client = Join();
  int won = 0, lost = 0;
  constexpr int Attempts = 60;
  for (int i = 0; i < Attempts; ++i) {
    const int id = AddAthlete(client.player, Cat);
    AthleteUpgradeStarReq request;
    request.set_athleteid(id);
    // Five athletes of another model give half of the points, and so a chance of 50 percent.
    for (int partner = 0; partner < 5; ++partner) {
      request.add_consumeathlete(AddAthlete(client.player, Pig));
    }
    // One partner is at level 2 in each round. For this set of partners a failed attempt must pay
    // back one entry of 16 items.
    AthleteInfo trained = Find(client.player, request.consumeathlete(0));
    trained.set_lv(2);
    StoreAthlete(client.player, trained);
    client.TakeEvents();
    client.Send("athlete.upgrade.star.v3", request);
    const auto result = client.Get<AthleteUpgradeStarResp>("game.athlete.upgrade.star.result");
    // This is the order after a failure. A success pays no compensation, so the balance change at
    // index 2 is dropped and three events remain.
    Strings events{"game.athlete.del", "game.athlete.upgrade.star", "game.item.sync",
                   "game.athlete.upgrade.star.result"};
    if (result.upgradestarres()) {
      events.erase(events.begin() + 2);
      EXPECT_EQ(Find(client.player, id).athletebasicinfo().star(), 2);
      EXPECT_GT(result.newinfo().power(), result.oldinfo().power());
    } else {
      EXPECT_EQ(Find(client.player, id).athletebasicinfo().star(), 1);
      ASSERT_EQ(result.compensation_size(), 1);
      EXPECT_EQ(result.compensation(0).itemcnt(), 16);
    }
    EXPECT_EQ(client.TakeEvents(), events);
    for (const int partner : request.consumeathlete()) {
      EXPECT_FALSE(FindAthlete(client.player, partner));
    }
    ++(result.upgradestarres() ? won : lost);
  }
  // Accepts 15 to 45 wins. The standard deviation of 60 even chances is about 3.9, so chance alone
  // almost never leaves this range.
  EXPECT_NEAR(won, Attempts / 2, Attempts / 4);
  EXPECT_GT(lost, 0);
}

TEST_F(TrainingTest, PartnersMustBeOwnedAndAvailable) {
  test::ServerClient& client = Join();
  const int id = AddAthlete(client.player, Cat), other = AddAthlete(client.player, Cat);
  constexpr int AtHome = 103;
  // The last list mixes an owned athlete with an unknown id. It must fail as a whole, so the owned
  // one is still there at the end.
  const std::vector<std::vector<int>> wrong{{}, {id}, {AtHome}, {other, 99903}};
  for (const auto& partners : wrong) {
    AthleteUpgradeStarReq request;
    request.set_athleteid(id);
    request.mutable_consumeathlete()->Add(partners.begin(), partners.end());
    client.TakeEvents();
    client.Send("athlete.upgrade.star.v3", request);
    EXPECT_NE(client.GetRefusal("athlete.upgrade.star.v3"), 0);
    EXPECT_EQ(client.TakeEvents().size(), 1u);
  }
  EXPECT_TRUE(FindAthlete(client.player, other));
}

TEST_F(TrainingTest, BadgeRefreshReplacesOnlySelectedOnes) {
  test::ServerClient& client = Join();
  const int id = AddAthlete(client.player, Cat);
  SetStar(client.player, id, 4);  // room for three badges
  // 30 coins pay for exactly two draws: 10 for all three places, then 20 when one badge is kept.
  Give(client.player, {{TrainingCoin, 30}});
  // Returns the badges held after the request, whether it was accepted or refused. The events of
  // this draw stay available to the caller.
  const auto draw = [&](std::vector<int> places) {
    BadgeRefreshReq request;
    request.set_athleteid(id);
    request.mutable_badgeindex()->Add(places.begin(), places.end());
    client.TakeEvents();
    client.Send("athlete.refresh.badge", request);
    const auto badges = Find(client.player, id).badgeinfo().badge();
    return std::vector<int>(badges.begin(), badges.end());
  };
  const auto first = draw({0, 1, 2});
  EXPECT_EQ(client.TakeEvents(), (Strings{"game.item.sync", "game.refresh.badge"}));
  ASSERT_EQ(first.size(), 3u);
  EXPECT_TRUE(first[0] > 0 && first[0] != first[1] && first[1] != first[2]);
  const auto second = draw({0, 2});  // one kept: 20 coins
  EXPECT_EQ(second[1], first[1]);
  // New badges must differ from all three earlier ones, not just from the one they replace.
  for (const int place : {0, 2}) EXPECT_EQ(std::ranges::count(first, second[place]), 0);
  EXPECT_EQ(GetBalance(client.player, TrainingCoin), 0);
  EXPECT_EQ(draw({0}), second);
  EXPECT_NE(client.GetRefusal("athlete.refresh.badge"), 0);
  EXPECT_EQ(draw({3}), second);
}

TEST_F(TrainingTest, AthletesWearOnlyOwnedAndFittingClothes) {
  test::ServerClient& client = Join();
  const int id = AddAthlete(client.player, Cat);
  constexpr int Cap = 3320, Wreath = 3420, CatSkin = 2020132, LionSkin = 1020232;
  Give(client.player, {{CatSkin, 1}, {LionSkin, 1}});
  // LionSkin is owned but refused on a cat, and the same cap can't be worn twice. An empty list
  // with skin 0 is valid and takes everything off.
  const struct {
    std::vector<int> clothes;
    int skin;
    bool isWorn;
  } cases[] = {{{Cap}, CatSkin, true},
               {{Wreath}, 0, false},
               {{Cap}, LionSkin, false},
               {{Cap, Cap}, 0, false},
               {{}, 0, true}};
  // Carries the outfit from case to case. After the first it holds the cap and CatSkin, and the
  // three refused requests must leave that unchanged until the last case clears it.
  AthleteInfo expected = Find(client.player, id);
  for (const auto& wish : cases) {
    AthleteWearClothesReq request;
    request.set_athleteid(id);
    request.mutable_clothes()->Add(wish.clothes.begin(), wish.clothes.end());
    request.set_skinid(wish.skin);
    client.TakeEvents();
    client.Send("athlete.wear.clothes", request);
    // An invalid request is refused, and the game receives what the athlete really wears.
    EXPECT_EQ(
        client.TakeEvents(),
        wish.isWorn ? Strings() : (Strings{"game.athlete.info.change", "athlete.wear.clothes"}));
    if (wish.isWorn) {
      *expected.mutable_clothes() = request.clothes();
      expected.set_skinid(wish.skin);
    }
    EXPECT_EQ(Find(client.player, id).SerializeAsString(), expected.SerializeAsString());
  }
}

// The sample player appears in screenshots and tests.
TEST_F(TrainingTest, SamplePlayerOwnsClothesOfAthletes) {
  test::ServerClient& client = Join();
  app::MakeSamplePlayer(client.player);
  // A copy, so the outfits stay as first read while the requests below change the athletes.
  const AthleteInfoResp roster = GetPush(client.player, Events::AthSync);
  for (const AthleteInfo& athlete : roster.athleteinfo()) {
    AthleteWearClothesReq request;
    request.set_athleteid(athlete.id());
    *request.mutable_clothes() = athlete.clothes();
    // The clothes must be accepted with the model's default skin as well as with the athlete's
    // own. Acceptance shows as no events at all.
    for (const int skin :
         {GetDefaultSkin(athlete.athletebasicinfo().modelid()), athlete.skinid()}) {
      request.set_skinid(skin);
      client.TakeEvents();
      client.Send("athlete.wear.clothes", request);
      EXPECT_EQ(client.TakeEvents(), Strings()) << athlete.id() << " in " << skin;
    }
  }
}

}  // namespace
}  // namespace racer::server
