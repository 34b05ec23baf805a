/*
 * Plays a customer of the shop: requests go through a test client, and the tests compare refusal
 * codes, balances and the messages that come back. The request helpers first discard earlier
 * events, so what is read afterwards belongs to the last request. Offers depend on time, so tests
 * move the clock and then look at what the server has sent by itself or, after Reconnect, at what
 * the login steps send. Tests that restart the server join again and read the newest client.
 */
#include <boost/json.hpp>

#include "proto/sync.pb.h"
#include "server/athletes.h"
#include "server/items.h"
#include "server/route.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using Strings = std::vector<std::string>;

// These are ids of items, which have balances. The constants after them are ids of goods, which
// can be bought. The two kinds are separate: 1301 occurs in both, as Token and as FreeMilk.
constexpr int Coin = 201, Gem = 901, Milk = 101, Token = 1301;
constexpr int FreeMilk = 1301, DailyMilk = 1304, CoinPack = 3101, Beanie = 5102, Gems80 = 2101,
              Starter = 6101, SeasonPass = 1201;

class ShopTest : public test::ServerTest {
 protected:
  // The member client is initialized before this body runs, so the player has already joined when
  // the balances are set.
  ShopTest() { SetBalance(Coin, 10'000), SetBalance(Gem, 1000); }

  // Balances are changed by a difference, not set. From 940 gems to 19, for example, the change is
  // -921.
  void SetBalance(int item, std::int64_t count) {
    Rewards change;
    AddReward(change, item, count - Get(item));
    ChangeBalances(client.player, change);
  }
  std::int64_t Get(int item) { return GetBalance(client.player, item); }
  // Gives the player the experience that unlocks all features.
  void UnlockAllFeatures() {
    constexpr int Experience = 501;
    SetBalance(Experience, 20'000);
    // Old events are dropped first and time passes afterwards, so tests can check what the server
    // sends by itself once the features are unlocked.
    client.TakeEvents();
    Advance(2);
  }
  // Returns the error code; 0 if the purchase succeeded.
  int Buy(int goodsId, int count = 1) {
    client.TakeEvents();
    ShopBuyReq request;
    request.set_goodsid(goodsId);
    request.set_count(count);
    client.Send("shop.buy", request);
    return client.GetRefusal("shop.buy");
  }
  // The count is the amount that the player receives, not what is paid: 3000 coins for gems take
  // 60 gems.
  int Convert(int from, int to, int count) {
    client.TakeEvents();
    ShopItemConvertReq request;
    request.set_consumeid(from);
    request.set_convertid(to);
    request.set_convertcnt(count);
    client.Send("shop.item.convert", request);
    return client.GetRefusal("shop.item.convert");
  }
  // Returns the id that Verify needs. An order has to be created first, because Verify refuses ids
  // that the server does not know.
  std::string Order(int goodsId) {
    client.TakeEvents();
    IapCreateRep request;
    request.set_goodid(goodsId);
    client.Send("iap.order.create", request);
    return client.Get<IapCreateResp>("iap.order.create").orderid();
  }
  // Reports a payment as the game does after the store has taken the money. The order and the name
  // of the product in the store must fit together. The result is also 0 for an order that was
  // delivered before.
  int Verify(const std::string& orderId, const std::string& sku) {
    client.TakeEvents();
    IapVerifyRep request;
    request.set_ordertype(1);
    request.set_sku(sku);
    request.set_token("t");
    request.set_transactionid("GPA." + orderId);
    client.Send("iap.order.verify", request);
    return client.GetRefusal("iap.order.verify");
  }
  // Returns the goods of a shop window as last sent to the game; none if there is no such window.
  std::vector<int> GetWindow(int windowId) {
    // Reads the newest client, not the member client, because tests join again after a restart.
    const auto shop = clients.back().Get<SyncShopResp>("game.shop.sync");
    for (const ShopTabItem& tab : shop.tabs()) {
      for (const ShopWindowItem& window : tab.windows()) {
        if (window.windowid() == windowId) {
          // Checked at each lookup: a window either has no refresh time or one that is still
          // ahead.
          EXPECT_TRUE(window.refreshts() == 0 || window.refreshts() > Timers::Now());
          return {window.goodsids().begin(), window.goodsids().end()};
        }
      }
    }
    return {};
  }
  // Runs the login steps again for the same player, which makes the server send its full state,
  // including the shop.
  void Reconnect() {
    client.TakeEvents();
    LoginStep::RunAll(client.player);
  }

  test::ServerClient& client = Join();
};

TEST_F(ShopTest, PurchasesFollowShownPriceAndLimit) {
  const std::int64_t milk = Get(Milk);
  EXPECT_EQ(Buy(DailyMilk, 3), 0);
  EXPECT_EQ(client.Get<GoodsChangeResp>("game.goods.change").buyleft(), 0);
  EXPECT_EQ(client.Get<ItemChangeResp>("game.item.change").rewardtype(), 13);
  // The order of the events is part of the expectation.
  EXPECT_EQ(client.TakeEvents(), (Strings{"game.item.sync", "game.item.sync", "game.item.change",
                                          "game.goods.change", "game.shop.sync"}));
  // The three milks cost 3600 of 10,000 coins and bring 600 milk. Three coin packs then cost 60
  // gems and bring 3000 coins, and the beanie takes 3000 coins, which leaves the 6400 that the
  // loop below expects.
  EXPECT_EQ(Get(Coin), 6400);
  EXPECT_EQ(Get(Milk), milk + 600);
  EXPECT_EQ(Buy(CoinPack, 3), 0);
  EXPECT_EQ(Get(Gem), 940);
  EXPECT_EQ(Get(Coin), 9400);
  EXPECT_EQ(Buy(Beanie), 0);

  // One gem less than a coin pack costs, since three of them took 60.
  SetBalance(Gem, 19);
  const struct {
    const char* why;
    int goodsId, count;
  } refused[] = {{"sold out", DailyMilk, 1},
                 {"too expensive", CoinPack, 1},
                 {"sold in the app store", Gems80, 1},
                 {"owned", Beanie, 1},
                 {"not offered this week", 5219, 1},
                 {"unknown", 77, 1},
                 {"too many", FreeMilk, 2},
                 {"zero", CoinPack, 0},
                 {"negative count", CoinPack, -5},
                 {"empty pack", 5301, 1}};
  // The balances are compared after each attempt, so a refusal that still takes something is found
  // at the row that caused it.
  for (const auto& [why, goodsId, count] : refused) {
    EXPECT_NE(Buy(goodsId, count), 0) << why;
    EXPECT_EQ(Get(Gem), 19) << why;
    EXPECT_EQ(Get(Coin), 6400) << why;
  }
  // After a refused purchase, the game receives the correct balance and stock.
  Buy(CoinPack);
  EXPECT_EQ(client.Get<ItemBalanceResp>("game.item.sync").currencybalance(0).value(), 19);
  EXPECT_EQ(client.Get<GoodsChangeResp>("game.goods.change").buyleft(), -1);
}

TEST_F(ShopTest, OffersChangeDailyAndWeekly) {
  // Skins are only shown to owners of the species, so the player needs some athletes before the
  // window with skins can be filled.
  for (const int model : {102, 302, 402, 602, 702, 802}) AddAthlete(client.player, model);
  Reconnect();
  const std::vector<int> skins = GetWindow(205);
  EXPECT_EQ(skins.size(), 3u);
  EXPECT_EQ(Buy(DailyMilk, 3), 0);
  // The three milks of the day are gone, so the same purchase must fail until the date changes.
  EXPECT_NE(Buy(DailyMilk, 3), 0);
  client.TakeEvents();
  Advance(Day);
  EXPECT_EQ(client.TakeEvents(), (Strings{"shop.goods.sync", "game.shop.sync",
                                          "--task.group.refresh", "game.arena.match.list.sync"}));
  EXPECT_EQ(Buy(DailyMilk), 0);
  Advance(7 * Day);
  // A week later, the window must offer a different choice of skins. By now, eight days have
  // passed.
  EXPECT_NE(GetWindow(205), skins);
  // The starter gift is only offered in the first days.
  EXPECT_TRUE(GetWindow(106).empty());
}

TEST_F(ShopTest, ConvertsResourcesAtRateOfTheTable) {
  // The rate is 50 coins for a gem: 60 gems become 3000 coins.
  EXPECT_EQ(Convert(Gem, Coin, 3000), 0);
  EXPECT_EQ(client.Get<ItemChangeResp>("game.item.change").rewardtype(), 21);
  EXPECT_EQ(Get(Gem), 940);
  EXPECT_EQ(Get(Coin), 13'000);
  // The refused cases must not change anything, which is checked once after the loop. The largest
  // amount still fits into an int and would cost 40 million gems.
  const struct {
    int from, to, count;
  } refused[] = {{Gem, Coin, 1500},         {Gem, Coin, 0},     {Gem, Coin, -1000},
                 {Coin, Gem, 1000},         {Milk, Coin, 1000}, {Gem, Token, 100},
                 {Gem, Coin, 2'000'000'000}};
  for (const auto& [from, to, count] : refused) {
    EXPECT_NE(Convert(from, to, count), 0) << from << " to " << count << " " << to;
  }
  EXPECT_EQ(Get(Gem), 940);
  EXPECT_EQ(Get(Coin), 13'000);
}

TEST_F(ShopTest, StorePurchasesAreDeliveredOnce) {
  // Two orders of the same goods must get different ids, because each is paid and delivered on its
  // own.
  const std::string order = Order(Gems80), forgotten = Order(Gems80), starter = Order(Starter);
  EXPECT_NE(order, forgotten);
  EXPECT_NE(Verify("nothing", "gems_80"), 0);
  EXPECT_NE(Verify(order, "unknown"), 0);
  EXPECT_EQ(Verify(order, "gems_80"), 0);
  EXPECT_EQ(client.TakeEvents(), (Strings{"iap.order.verify", "game.item.sync", "game.item.change",
                                          "game.goods.change"}));
  EXPECT_EQ(Get(Gem), 1080);
  EXPECT_EQ(Verify(order, "gems_80"), 0);  // it was delivered before
  // A repeated report is answered with success but brings no item events, so the game can finish
  // the purchase while the gems stay at 1080.
  EXPECT_EQ(client.TakeEvents(), Strings{"iap.order.verify"});
  EXPECT_EQ(Get(Gem), 1080);
  // Orders that were paid long ago count, too.
  Advance(20 * Day);
  EXPECT_EQ(Verify(forgotten, "gems_80"), 0);
  EXPECT_EQ(Get(Gem), 1160);

  EXPECT_EQ(Verify(starter, "pack_starter"), 0);
  // The starter pack also contains 80 gems, so the balance grows from 1160 to 1240.
  EXPECT_EQ(Get(Gem), 1240);
  client.TakeEvents();
  // Sent by hand because Order returns only an id, while here the refusal matters.
  IapCreateRep again;
  again.set_goodid(Starter);
  client.Send("iap.order.create", again);
  EXPECT_NE(client.GetRefusal("iap.order.create"), 0);
}

// The store may report a payment so late that the player has paid again.
TEST_F(ShopTest, SkinThatWasPaidTwiceIsReplaced) {
  constexpr int SkinPack = 7101, Skin = 8020832, ClothesCoin = 801;
  // Both orders are created before the first payment, so the second payment arrives when the skin
  // is already owned. The player then keeps one skin and gets clothes coins for the other.
  const std::string orders[] = {Order(SkinPack), Order(SkinPack)};
  for (const std::string& order : orders) EXPECT_EQ(Verify(order, "pack_skin_1"), 0);
  EXPECT_EQ(Get(Skin), 1);
  EXPECT_GT(Get(ClothesCoin), 0);
}

TEST_F(ShopTest, LockedGoodsAreNotSold) {
  constexpr int Ticket = 4401, Medals = 4501;
  // Looks at the shop that was last sent and also checks that the windows it passes are not empty.
  // The search stops at the first hit.
  const auto isShown = [&](int goodsId) {
    const auto shop = client.Get<SyncShopResp>("game.shop.sync");
    return std::ranges::any_of(shop.tabs(), [&](const ShopTabItem& tab) {
      return std::ranges::any_of(tab.windows(), [&](const ShopWindowItem& window) {
        EXPECT_FALSE(window.goodsids().empty());
        return std::ranges::count(window.goodsids(), goodsId) > 0;
      });
    });
  };
  Reconnect();
  EXPECT_FALSE(isShown(SeasonPass));
  EXPECT_NE(Buy(SeasonPass), 0);
  EXPECT_NE(Buy(Ticket), 0);
  EXPECT_EQ(Buy(Medals), 0) << "must be sold from the start";
  UnlockAllFeatures();
  // There is no Reconnect before this, so the server must have sent the new shop when the features
  // were unlocked.
  EXPECT_TRUE(isShown(SeasonPass) && isShown(Ticket)) << "must offer them without a request";
  EXPECT_FALSE(Order(SeasonPass).empty());
  EXPECT_EQ(Buy(Ticket), 0);

  // Skins are only shown to owners of the species. Other players could take them for the athlete.
  constexpr int Skin = 5208, Species = 1102;
  Reconnect();
  EXPECT_FALSE(isShown(Skin));
  // Drops the shop sent at the login, so the last check sees one that was sent after the athlete
  // was added.
  client.TakeEvents();
  AddAthlete(client.player, Species);
  Advance(2);
  EXPECT_TRUE(isShown(Skin));
}

TEST_F(ShopTest, OnlinePlayerCanBuyPassOfNewSeason) {
  Advance(12 * Day);  // to the beginning of a season
  UnlockAllFeatures();
  // Expects the pass to be in the list of goods that was sent last; the result of find is used
  // without a check for the end.
  const auto getLeft = [&] {
    const auto all = client.Get<SyncGoodsResp>("shop.goods.sync");
    return std::ranges::find(all.goods(), SeasonPass, &GoodsItem::goodsid)->buyleft();
  };
  const std::string order = Order(SeasonPass), second = Order(SeasonPass);
  // Repeating the paid order succeeds without a second delivery, but another order for the same
  // season must be refused.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Verify(order, "season_pass"), 0);
  EXPECT_NE(Verify(second, "season_pass"), 0) << "must not take money for nothing";
  Reconnect();
  EXPECT_EQ(getLeft(), 0);
  Advance(35 * Day);
  EXPECT_NE(Verify(second, "season_pass"), 0);
  // The second order is 35 days old here and must survive, because it is paid successfully in the
  // next season below.
  Order(Gems80);  // discards old orders
  client.TakeEvents();
  Advance(10 * Day);
  Advance(1);
  EXPECT_EQ(getLeft(), 1);
  const std::string third = Order(SeasonPass);
  EXPECT_EQ(Verify(second, "season_pass"), 0);

  // The machine's clock is late for a while.
  engine::Time::AdvanceManualClock(-42 * Day);
  Reconnect();
  EXPECT_NE(Verify(third, "season_pass"), 0) << "must not replace the pass of a later season";
}

TEST_F(ShopTest, NoPassIsSoldWithoutSeason) {
  constexpr int Window = 201;
  UnlockAllFeatures();
  Reconnect();
  EXPECT_EQ(GetWindow(Window), std::vector{SeasonPass});
  // Ordered while a season runs and paid when none does, so there is nothing to deliver and the
  // payment must be refused.
  const std::string order = Order(SeasonPass);
  engine::Time::AdvanceManualClock(10.0 * 365 * Day);  // beyond the last season in the table
  Reconnect();
  EXPECT_EQ(GetWindow(Window), std::vector<int>());
  EXPECT_EQ(client.Get<BattlePassSync>("game.battlepass.sync").sid(), 0);
  EXPECT_NE(Verify(order, "season_pass"), 0) << "must not take money for nothing";
}

TEST_F(ShopTest, EventOffersReturnEachYear) {
  constexpr int Valentines = 307, Glasses = 7301, Capsules = 7303;
  // The tests start on January 1: 31 days of January and six of February lead to February 7.
  constexpr std::int64_t February7 = 37 * Day;  // from the start of the test
  Reconnect();
  EXPECT_TRUE(GetWindow(Valentines).empty());
  Advance(February7 - 1);
  client.TakeEvents();
  EXPECT_NE(Buy(Glasses), 0);
  Advance(1);
  EXPECT_EQ(GetWindow(Valentines).size(), 4u) << "must offer them without a request";
  EXPECT_EQ(Buy(Glasses), 0);
  EXPECT_EQ(Buy(Capsules), 0);
  EXPECT_NE(Buy(Capsules), 0) << "sold out";
  // Now it is February 16 and the offer is over. The 356 days after that complete a year, so it is
  // February 7 again.
  Advance(9 * Day);
  EXPECT_TRUE(GetWindow(Valentines).empty());
  Advance(356 * Day);
  EXPECT_EQ(GetWindow(Valentines).size(), 4u);
  // The stock of capsules is renewed each year, but an owned pair of glasses is still owned.
  EXPECT_EQ(Buy(Capsules), 0);
  EXPECT_NE(Buy(Glasses), 0) << "owned";
}

TEST_F(ShopTest, GoodsAreSoldOutOnceOwned) {
  constexpr int Glasses = 5103, GlassesItem = 12920;
  Reconnect();
  SetBalance(GlassesItem, 1);  // won elsewhere
  client.TakeEvents();
  // No request is sent, so the server itself must notice the new item and send the goods as sold
  // out.
  Advance(2);
  const auto all = client.Get<SyncGoodsResp>("shop.goods.sync");
  EXPECT_EQ(std::ranges::find(all.goods(), Glasses, &GoodsItem::goodsid)->buyleft(), 0);
}

TEST_F(ShopTest, AthletesAreOfferedToPlayersWhoLackThem) {
  constexpr int Experience = 501, NewAthlete = 206, TwoAthletes = 207;
  constexpr int Rumble = 1902, Waddles = 1002, BuySunny = 7201, BuyWaddles = 7202;
  // Gives the experience and lets some time pass, so the server can react without a request.
  const auto reach = [&](int experience) {
    SetBalance(Experience, experience);
    client.TakeEvents();
    Advance(2);
  };
  reach(200);
  EXPECT_EQ(GetWindow(NewAthlete).size(), 1u);
  EXPECT_TRUE(GetWindow(TwoAthletes).empty());
  EXPECT_NE(Buy(BuySunny), 0);
  // This pack brings the offered athlete, so its window must disappear with the purchase.
  EXPECT_EQ(Verify(Order(6201), "pack_athlete"), 0);
  EXPECT_TRUE(GetModels(client.player).contains(Rumble));
  EXPECT_TRUE(GetWindow(NewAthlete).empty());

  SetBalance(Gem, 5000);
  reach(541);
  EXPECT_EQ(GetWindow(TwoAthletes).size(), 2u);
  EXPECT_EQ(Buy(BuySunny), 0);
  EXPECT_EQ(Get(Gem), 3500);
  // Obtained without the shop. With Sunny bought and Waddles owned, the window has nothing left
  // and must go.
  AddAthlete(client.player, Waddles);
  EXPECT_NE(Buy(BuyWaddles), 0) << "owned";
  client.TakeEvents();
  Advance(2);
  EXPECT_TRUE(GetWindow(TwoAthletes).empty());
}

TEST_F(ShopTest, LobbyShowsTheTwoMostImportantOffers) {
  constexpr int NewAthlete = 206, TwoAthletes = 207, Skin = 107, BuySunny = 7201;
  using Windows = std::vector<int>;
  // Returns the windows of the home tab in the order in which they were sent; other tabs do not
  // count.
  const auto getLobby = [&] {
    Windows windows;
    const auto shop = client.Get<SyncShopResp>("game.shop.sync");
    for (const ShopTabItem& tab : shop.tabs()) {
      if (tab.styleid() != "home") continue;
      for (const ShopWindowItem& window : tab.windows()) windows.push_back(window.windowid());
    }
    return windows;
  };
  for (const int model : {502, 802, 1402}) AddAthlete(client.player, model);
  UnlockAllFeatures();
  EXPECT_EQ(getLobby(), (Windows{106, NewAthlete}));
  EXPECT_NE(Buy(BuySunny), 0) << "hidden";
  Advance(2 * Day);
  EXPECT_EQ(Verify(Order(Starter), "pack_starter"), 0);
  EXPECT_EQ(getLobby(), (Windows{NewAthlete, TwoAthletes})) << "must fill the free place at once";
  // Day 6. The offer with two athletes got its place on day 2, and its time runs from there, so it
  // is still shown while the older one has ended. One day later it ends, too.
  Advance(4 * Day);
  EXPECT_EQ(getLobby(), (Windows{TwoAthletes, Skin})) << "must not lose the time without a place";
  Advance(Day);
  EXPECT_EQ(getLobby(), (Windows{Skin}));
}

TEST_F(ShopTest, OffersKeepTheirEndAfterRestart) {
  constexpr int Experience = 501, TwoAthletes = 207;
  SetBalance(Experience, 541);
  Reconnect();
  // The days add up: the offer must still be there after 4 days and be gone after 9, although the
  // server is restarted before each check.
  for (const auto& [days, isOffered] : {std::pair(4, true), {5, false}}) {
    Advance(days * Day);
    Restart();
    LoginStep::RunAll(Join().player);
    EXPECT_EQ(!GetWindow(TwoAthletes).empty(), isOffered);
  }
}

TEST_F(ShopTest, WrongClockDoesNotProlongOffers) {
  constexpr int StarterOffer = 106;
  // The same player joins while the clock is 1000 days ahead. After it is set back, the starter
  // offer must still be shown, but three days later it must be over, not only after 1000 days.
  for (const int days : {1000, -1000, 3}) {
    engine::Time::AdvanceManualClock(days * Day);
    Restart();
    LoginStep::RunAll(Join("early").player);
    EXPECT_EQ(GetWindow(StarterOffer).empty(), days == 3);
  }
}

TEST_F(ShopTest, OldUnpaidOrdersAreDiscarded) {
  const std::string first = Order(Gems80);
  // Makes the first order older than all that follow. It must be discarded once 501 newer ones
  // exist, while the newest can still be paid.
  Advance(1);
  for (int i = 0; i < 500; ++i) Order(Gems80);
  const std::string last = Order(Gems80);
  EXPECT_NE(Verify(first, "gems_80"), 0);
  EXPECT_EQ(Verify(last, "gems_80"), 0);
}

}  // namespace
}  // namespace racer::server
