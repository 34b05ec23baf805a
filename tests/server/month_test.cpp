/*
 * Plays 30 days as a regular player and checks that each day brings something new and that neither
 * milk nor coins pile up. Race earns, Claim collects, and OpenCapsules and Train spend until the
 * server refuses. GetSurplus then measures what is stuck. The test moves the time itself, so a day
 * is made up of races, pauses and a remainder.
 */
#include "proto/mail.pb.h"
#include "proto/match.pb.h"
#include "proto/sync.pb.h"
#include "proto/task.pb.h"
#include "server/battle/battles.h"
#include "server/battle/race_rules.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int Milk = 101, Coin = 201;
constexpr int FreeMilk = 1301, CapsuleForCoins = 1303, MilkForCoins = 1304, CapsuleForGems = 3301;

// A player who plays twice a day, claims all rewards and trains the best athlete.
class MonthTest : public test::ServerTest {
 protected:
  MonthTest() : client(Join()) {
    world->baseUrl = "http://127.0.0.1:1";
    client.session.Begin();
  }

  // Pushes are dropped first, so that an earlier refusal of the same event is not taken for the
  // answer. A refusal of 0 means success.
  template <class Request>
  bool Ask(const char* event, const Request& request) {
    client.TakePushes();
    client.Send(event, request);
    return client.GetRefusal(event) == 0;
  }
  // Returns a copy. The player must have an athlete, because the maximum of an empty range is
  // undefined.
  AthleteInfo GetBest() {
    return std::ranges::max(
        GetPush(client.player, Events::AthSync).athleteinfo(), {},
        [](const AthleteInfo& athlete) { return athlete.athletebasicinfo().combatpower(); });
  }

  void Race() {
    PvpSingleMatchReq request;
    request.add_athleteids(GetBest().id());
    Ask("pvp.match", request);
    const auto isOver = [&] {
      return std::ranges::count(client.TakeEvents(), "game.pvp.finish") > 0;
    };
    // The limit keeps a race that does not finish from hanging the test.
    for (int frame = 0; frame < 5000 && !isOver(); ++frame) world->battles->Advance();
    Advance(120);
  }
  void Claim() {
    client.Send("idle.reward.claim.v2");
    // Claims repeat until refused, because a paid task can be followed by another that is already
    // complete.
    for (const int group : {1, 2, 3}) {
      TaskMultiClaimReq tasks;
      tasks.set_taskgroupid(group);
      while (Ask("task.claim.all", tasks)) Advance(1);
    }
    CareerRoadClaim road;
    road.set_claimindex(GetPush(client.player, Events::CareerRoadSync).allowclaimindex());
    Ask("career.road.claim.v2", road);
    BpRewardClaimReq pass;
    pass.set_type(Bp_REWARD_CLAIM_TYPE_ALL);
    pass.set_sid(GetPush(client.player, Events::BattlePassSync).sid());
    Ask("battlepass.claim", pass);
    // A claim without an id covers the whole mailbox. Refusals are ignored here, as there may be
    // nothing to claim.
    Ask("mail.claim", MailClaim());
    Buy(FreeMilk);
  }
  bool Buy(int goods) {
    ShopBuyReq request;
    request.set_goodsid(goods);
    request.set_count(1);
    return Ask("shop.buy", request);
  }

  // Train and OpenCapsules continue until the server refuses. They return how often they succeeded.
  int Train() {
    AthleteUpgradeLvReq request;
    request.set_athleteid(GetBest().id());
    int levels = 0;
    while (Ask("athlete.upgrade.lv.v3", request)) ++levels;
    return levels;
  }
  int OpenCapsules() {
    ClawRandomReq request;
    request.set_clawtype(1);
    int capsules = 0;
    while (Ask("claw.random.catch.reward", request)) ++capsules;
    return capsules;
  }

  // What the player cannot use, because the other resource is not enough for the next level.
  // Counted in levels that it would pay for.
  struct Idle {
    double milk = 0, coins = 0;
  };
  Idle GetSurplus() {
    const auto& cost = RaceTables::Get().animals.AthleteLvCfg.at(GetBest().lv()).Cost;
    // Without a price in both resources, neither can be short of the other.
    if (cost.size() < 2) return {};
    const auto count = [&](int item, int price) {
      return static_cast<double>(GetBalance(client.player, item)) / price;
    };
    const double milk = count(Milk, cost[0].ItemCnt), coins = count(Coin, cost[1].ItemCnt);
    // Milk for 5 levels with coins for 0.4 gives a surplus of 5 milk and 0 coins. If both pay for
    // a level, neither counts as stuck.
    return {coins < 1 ? milk : 0, milk < 1 ? coins : 0};
  }

  test::ServerClient& client;
};

TEST_F(MonthTest, EconomyStaysBalancedForAMonth) {
  constexpr int Sessions = 2, Races = 3;
  constexpr double Pause = 7 * 3600, Most = 6;
  for (int day = 1; day <= 30; ++day) {
    SCOPED_TRACE(day);
    int news = 0;
    for (int session = 0; session < Sessions; ++session) {
      for (int race = 0; race < Races; ++race) Race();
      Claim();
      // If coins are left without milk, the loop below trades them for milk and trains again after
      // each purchase.
      news += OpenCapsules() + Train();
      while (GetSurplus().coins > 1 && Buy(MilkForCoins)) news += Train();
      Advance(Pause);
    }
    // A day without news may still buy a capsule, with gems if the purchase for coins is refused.
    if (news == 0 && (Buy(CapsuleForCoins) || Buy(CapsuleForGems))) news = OpenCapsules();
    EXPECT_GT(news, 0);
    EXPECT_LT(GetSurplus().milk, Most);
    EXPECT_LT(GetSurplus().coins, Most);
    // The rest of the day: 86'400 - 2 * (25'200 + 360) = 35'280 seconds. The seconds that pass in
    // Claim come on top.
    Advance(86'400 - Sessions * (Pause + Races * 120));
  }
}

}  // namespace
}  // namespace racer::server
