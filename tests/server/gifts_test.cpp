/*
 * Tests what players get from capsules, the boutique, the guide and the idle boxes, and what they
 * pay for it. Balances are set up directly with Give, and draws and claims then go through the
 * events that the game sends. Checks compare balances before and after, and in places the order of
 * the events, because the game relies on it. Draws are random, so the tests repeat them and accept
 * a range where they check chances. Join without a name returns to the same player.
 */
#include <boost/json.hpp>
#include <map>

#include "net/config/boot_bundles.h"
#include "net/config/player_records.h"
#include "proto/sync.pb.h"
#include "server/athletes.h"
#include "server/gifts/idle.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/table.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

// Item ids: the idle boxes give Milk, the boutique takes EventCoins and the capsules take a Token
// for each athlete.
constexpr int Milk = 101, EventCoins = 801, Token = 1301;
constexpr const char *CaptureEvent = "claw.random.catch.reward",
                     *BoutiqueEvent = "claw.random.skin.reward";

class GiftsTest : public test::ServerTest {
 protected:
  static void Give(Player& player, int item, std::int64_t count) {
    Rewards rewards;
    AddReward(rewards, item, count);
    ChangeBalances(player, rewards);
  }
  // Writes to the stored data directly, so nothing that depends on the trophies is updated. The
  // idle box test therefore calls UpdateGiftLevel afterwards.
  static void SetBestTrophies(Player& player, int count) {
    GetPush(player, Events::PvPInfoSync).set_seasonmaxtrophy(count);
  }
  // Clears the events first, so that a later TakeEvents shows those of this draw alone. For
  // capsules, type 1 draws one athlete and type 2 draws ten.
  static ItemChangeResp Draw(test::ServerClient& client, const char* event, int type) {
    client.TakeEvents();
    ClawRandomReq request;
    request.set_clawtype(type);
    client.Send(event, request);
    return client.Get<ItemChangeResp>("game.item.change");
  }
};

TEST_F(GiftsTest, CapsuleDrawsMatchShownChances) {
  test::ServerClient& client = Join();
  SetBestTrophies(client.player, 250);  // unlocks no epic or legendary species except for the wolf
  constexpr int Draws = 300;
  // Pays for all 3000 athletes. The one token that a new player already has must be left at the
  // end.
  Give(client.player, Token, Draws * 10);
  std::map<int, int> byRarity;
  for (int i = 0; i < Draws; ++i) {
    const ItemChangeResp grant = Draw(client, CaptureEvent, 2);
    ASSERT_EQ(grant.changes_size(), 10);
    if (i == 0) {
      // The game looks up the athletes when the reward arrives, so they must come first.
      const std::vector<std::string> events = client.TakeEvents();
      EXPECT_EQ(events.front(), "game.item.sync");
      EXPECT_EQ(events.back(), "game.item.change");
      EXPECT_EQ(std::ranges::count(events, "game.athlete.info.change"), 10);
    }
    std::vector<int> ids;
    for (const Reward& reward : grant.changes()) {
      const int model = FindAthlete(client.player, reward.itemid())->athletebasicinfo().modelid();
      const auto& models = GetTable<net::BasicResourceCfgBundle>("basicResourceCfg").AssetsModel;
      ++byRarity[static_cast<int>(models.at(model).Rarity)];
      ids.push_back(reward.itemid());
    }
    // Removes the athletes again, so that every round starts with the same collection.
    RemoveAthletes(client.player, ids);
  }
  EXPECT_EQ(GetBalance(client.player, Token), 1);
  // The weights are 620, 290 and 75 of 985.
  EXPECT_NEAR(byRarity[1] / 30.0, 62.9, 3);
  // There are 3000 athletes, so a count divided by 30 is a percentage: 290 of 985 is 29.4.
  EXPECT_NEAR(byRarity[2] / 30.0, 29.4, 3);
  EXPECT_NEAR(byRarity[3] / 30.0, 7.6, 2);
  EXPECT_FALSE(byRarity.contains(4));
}

TEST_F(GiftsTest, FirstCapsulesContainNewSpecies) {
  // A single account could get five different species by luck, so twenty are tried.
  for (int i = 0; i < 20; ++i) {
    test::ServerClient& client = Join(fmt::format("newcomer {}", i));
    // With the token that a new player has, this is enough for five single draws.
    Give(client.player, Token, 4);
    std::map<int, int> species;
    for (int draw = 0; draw < 5; ++draw) Draw(client, CaptureEvent, 1);
    for (const AthleteInfo& athlete : GetPush(client.player, Events::AthSync).athleteinfo())
      ++species[athlete.athletebasicinfo().modelid()];
    EXPECT_TRUE(std::ranges::all_of(species, [](const auto& entry) { return entry.second == 1; }));
  }
}

TEST_F(GiftsTest, GuideGrantsOneToken) {
  test::ServerClient& client = Join();
  Draw(client, CaptureEvent, 1);
  ASSERT_EQ(GetBalance(client.player, Token), 0);
  GuideFinishReq step;
  step.add_guides(static_cast<int>(net::GuidePipelineType::AthleteRec));
  // The balance must be 1 after each step: the first one grants the token, the others and the
  // repeated first one add nothing.
  for (const int index : {1, 2, 3, 1}) {
    step.set_guideindex(index);
    client.Send("guide.save", step);
    EXPECT_EQ(GetBalance(client.player, Token), 1);
  }
  // Spends the token and repeats the step, to show that the grant is remembered and does not just
  // fill up an empty balance.
  Draw(client, CaptureEvent, 1);
  client.Send("guide.save", step);
  EXPECT_EQ(GetBalance(client.player, Token), 0);
}

TEST_F(GiftsTest, BoutiqueConvertsOwnedItemsToCoins) {
  test::ServerClient& client = Join();
  // Enough for the 30 draws, which cost 900 each and 27,000 in all.
  Give(client.player, EventCoins, 50'000);
  int swapped = 0;
  for (int i = 0; i < 30; ++i) {
    std::map<int, std::int64_t> before;
    const std::int64_t coins = GetBalance(client.player, EventCoins);
    const ItemChangeResp grant = Draw(client, BoutiqueEvent, 2);
    std::int64_t gained = 0;
    for (const TransformItem& item : grant.transformitems()) {
      // An item that the player already owns is not added again. Its entry among the changes holds
      // coins instead, and index tells which entry that is.
      EXPECT_EQ(GetBalance(client.player, item.before().itemid()), 1);
      EXPECT_EQ(grant.changes(item.index()).itemid(), EventCoins);
      EXPECT_EQ(item.after().itemcnt(), grant.changes(item.index()).itemcnt());
      gained += item.after().itemcnt();
    }
    swapped += grant.transformitems_size();
    // Converted items lower the price of a draw: if they give 40 coins in all, the balance falls
    // by 860.
    EXPECT_EQ(GetBalance(client.player, EventCoins), coins - 900 + gained);
  }
  EXPECT_GT(swapped, 50);
}

TEST_F(GiftsTest, DrawWithoutPriceIsRefused) {
  test::ServerClient& client = Join();
  ClawRandomReq request;
  for (const char* event : {CaptureEvent, BoutiqueEvent}) {
    // Type 2 costs more than a new player has, in tokens as well as in coins, and type 99 must be
    // refused too.
    for (const int type : {2, 99}) {
      client.TakeEvents();
      request.set_clawtype(type);
      client.Send(event, request);
      EXPECT_NE(client.GetRefusal(event), 0);
      // The refusal must be the sole event, so no items or athletes were announced.
      EXPECT_EQ(client.TakeEvents(), std::vector<std::string>{event});
    }
  }
  EXPECT_EQ(GetBalance(client.player, Token), 1);
}

TEST_F(GiftsTest, IdleBoxesFillWhilePlayerIsAway) {
  constexpr int BoxTime = 1800;
  // Returns how much milk the claim added, 0 if it was refused. The events are cleared first, so
  // the caller can check those of the claim.
  const auto claim = [](test::ServerClient& client) {
    client.TakeEvents();
    const std::int64_t milk = GetBalance(client.player, Milk);
    client.Send("idle.reward.claim.v2");
    return GetBalance(client.player, Milk) - milk;
  };
  test::ServerClient& first = Join();
  LoginStep::RunAll(first.player);
  EXPECT_EQ(claim(first), 30);  // each new player starts with a full box
  EXPECT_EQ(first.TakeEvents(), (std::vector<std::string>{"game.item.sync", "game.idle.v2.sync"}));
  EXPECT_EQ(claim(first), 0);
  EXPECT_NE(first.GetRefusal("idle.reward.claim.v2"), 0);

  // 2700 seconds fill one box and half of the next. The claim pays 30 for the full one, and
  // another 900 seconds complete the second.
  Advance(BoxTime * 1.5);
  test::ServerClient& later = Join();
  LoginStep::RunAll(later.player);
  EXPECT_EQ(claim(later), 30);
  Advance(BoxTime * 0.5);
  EXPECT_EQ(claim(later), 30);  // the half that had been filled was kept

  // At most three boxes fill. They stay full at a higher level, although boxes take longer there.
  Advance(BoxTime * 20);
  SetBestTrophies(later.player, 250);
  UpdateGiftLevel(later.player);
  EXPECT_EQ(later.Get<IdleSync>("game.idle.v2.sync").idlelevel(), 4);
  // Twenty box times have passed, but the claim pays for three boxes with the 64 milk of the new
  // level, 192 in all.
  EXPECT_EQ(claim(later), 3 * 64);
}

}  // namespace
}  // namespace racer::server
