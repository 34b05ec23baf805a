/*
 * Feeds server messages to the shop models through Push and checks what comes out: bus events, red
 * dot counts, sale states, dialogs and outgoing requests. Each message updates balances, goods or
 * shop layout, and the expectations then read the services or the recorder. Pushes within a test
 * build on each other, so their order matters: a balance or stock level stays in force until a
 * later message replaces it. The quick purchase tests reuse the same helpers and add gems and
 * dialogs on top.
 */
#include "core/dialog/tips_dialog.h"
#include "core/events/launch_events.h"
#include "economy/shop/quick_pur_dialogs.h"
#include "economy/shop/quick_purchase_handler.h"
#include "economy/shop/shop_confirm_dialog.h"
#include "economy/shop/shop_goods_item.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/shop_manager.h"
#include "support/player_test.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::economy {
namespace {

// Records the events that views would receive.
struct EventRecorder : engine::Tracked {
  // All three handlers append to one string, so a test also checks the order between different
  // kinds of events.
  EventRecorder() {
    core::Bus().Subscribe(engine::Bind<&EventRecorder::OnHint>(this));
    core::Bus().Subscribe(engine::Bind<&EventRecorder::OnGoods>(this));
    core::Bus().Subscribe(engine::Bind<&EventRecorder::OnTabs>(this));
  }
  void OnHint(const EventGoodsHitChange& hint) {
    received +=
        fmt::format("{}{} ", hint.HintType == GoodsHintType::None ? "-" : "+", hint.GoodsId);
  }
  void OnGoods(const EventGoodsUpdate& update) {
    received +=
        fmt::format("{}:{} ", update.GoodsViewModel->GoodsId, update.GoodsViewModel->BuyLeft);
  }
  void OnTabs(const EventShopTabUpdate&) { received += "tabs "; }
  // Empties the record, so each expectation sees only the events since the previous call.
  std::string Take() { return std::exchange(received, {}); }
  std::string received;
};

class ShopModelTest : public test::PlayerTest {
 protected:
  // Pushes goods that cost coins, and that show a hint if the player can afford them.
  static void PushGoods(const std::vector<std::array<int, 3>>& idPriceLeft) {
    // The entries pass through fmt, so their literal braces are doubled; the outer object is
    // joined by plain concatenation and has single ones. A buyLeft of -1 counts as in stock, 0 as
    // sold out.
    std::string list;
    for (const auto& [id, price, left] : idPriceLeft) {
      list += fmt::format(R"({}{{"goodsId": {}, "price": {{"itemId": 201, "itemCnt": {}}},
        "buyLeft": {}, "hintType": 1, "styleId": "item"}})",
                          list.empty() ? "" : ",", id, price, left);
    }
    Push("shop.goods.sync", R"({"goods": [)" + list + "]}");
  }
  static void SetCoins(int count) {
    Push("game.item.sync", fmt::format(R"({{"currencyBalance": {{"201": {}}}}})", count));
  }
  // An empty path counts the dots of the whole shop; a path such as ".3" or ".3.Goods.1" narrows
  // this to a section or to one of its goods.
  static int CountDots(const std::string& path) {
    return core::Context::Services<ui::RedDotManager>().GetDotNum(ui::RedDotConst::ShopTabBtn +
                                                                  path);
  }
  EventRecorder recorder;
};

TEST_F(ShopModelTest, HintsFollowPriceAndStock) {
  SetCoins(100);
  // With 100 coins, goods 1 are just affordable, goods 2 are sold out, and goods 3 cost one coin
  // too many.
  PushGoods({{1, 100, -1}, {2, 100, 0}, {3, 101, 5}});
  EXPECT_EQ(recorder.Take(), "+1 -2 -3 tabs ");
  SetCoins(101);
  EXPECT_EQ(recorder.Take(), "+1 -2 +3 ");
  Push("game.goods.change",
       R"({"goodsId": 3, "buyLeft": 0, "extItems": [{"itemId": 901, "itemCnt": 7}]})");
  EXPECT_EQ(recorder.Take(), "3:0 -3 ");
  EXPECT_EQ(core::Context::Services<GoodsManager>().GetGoodsViewModel(3)->ExtraRewards.size(), 1u);
  // Neither message concerns goods on sale: 9 was never pushed, and nothing here is priced in item
  // 101. Both must stay silent.
  Push("game.goods.change", R"({"goodsId": 9, "buyLeft": 0})");
  Push("game.item.sync", R"({"currencyBalance": {"101": 5}})");
  EXPECT_EQ(recorder.Take(), "");
  // Goods that are no longer sold lose their hint.
  PushGoods({{3, 500, 1}});
  // Goods 3 now cost 500 against 101 coins. Goods 2 vanish without an event because they had no
  // hint to lose.
  EXPECT_EQ(recorder.Take(), "-3 -1 tabs ");
  // After a reconnect, the server sends all balances, but not necessarily the goods.
  Push("game.user.base.sync", R"({"item": {"201": 500}})");
  // The new balance takes effect on hints only with this event, which re-evaluates the goods
  // already known: 500 coins now cover the price of 500.
  core::Bus().Publish(core::EventStateReceived{});
  EXPECT_EQ(recorder.Take(), "+3 ");
}

TEST_F(ShopModelTest, RedDotsLeadToSectionOfGoods) {
  // A format string: the single {} takes the tabType of tab 4, and all other braces are doubled.
  constexpr const char* Shop = R"({{"tabs": [
    {{"tabId": 3, "tabType": 1, "displayNavbar": 1, "windows": [{{"windowId": 103, "goodsIds": [1]}}]}},
    {{"tabId": 4, "tabType": {}, "displayNavbar": 2, "windows": [
      {{"windowId": 204, "goodsIds": [2]}}, {{"windowId": 1203, "goodsIds": [3]}}]}}]}})";
  SetCoins(100);
  PushGoods({{1, 100, 1}, {2, 100, 1}, {3, 900, 1}});
  Push("game.shop.sync", fmt::format(Shop, 2));
  EXPECT_EQ(CountDots(""), 0);
  // Dots are not lit before the home screen has loaded, although goods 1 are already affordable.
  core::Bus().Publish(core::EventHomeLoadEnd{});
  EXPECT_EQ(CountDots(".3"), 1);
  EXPECT_EQ(CountDots(".4"), 0);  // not part of the main shop
  // Each balance change that leaves goods 1 affordable adds to their count: 1 + 3 = 4. Falling to
  // 99 clears it completely, so the return to 100 starts again at one dot.
  for (int coins : {110, 120, 130}) SetCoins(coins);
  EXPECT_EQ(CountDots(".3.Goods.1"), 4);
  SetCoins(99);
  EXPECT_EQ(CountDots(""), 0);
  SetCoins(100);

  // The id of a window, not its position, decides to which section it belongs.
  const auto& shop = core::Context::Services<ShopManager>();
  // Window 1203 is listed under tab 4 but lands in section 3, behind window 103.
  ASSERT_EQ(shop.GetWindowList(3).size(), 2u);
  EXPECT_EQ(shop.GetWindowList(3).back().WindowId, 1203);
  EXPECT_TRUE(shop.GetTabList(ShopTabType::MainShop).front().DisplayNavbar);
  EXPECT_FALSE(shop.GetTabList(ShopTabType::HomeLeft).front().DisplayNavbar);

  // The red dot of goods moves with them to another section, and is lit again when the goods
  // return.
  for (int day = 0; day < 2; ++day) {
    Push(
        "game.shop.sync",
        R"({"tabs": [{"tabId": 5, "tabType": 1, "windows": [{"windowId": 105, "goodsIds": [1]}]}]})");
    EXPECT_EQ(CountDots(".3"), 0);
    EXPECT_EQ(CountDots(".5"), 1);
    // An empty shop removes the section and its dots. The second round shows that this leaves
    // nothing behind that would keep the dot from lighting again.
    Push("game.shop.sync", "{}");
    EXPECT_EQ(CountDots(""), 0);
  }
}

TEST_F(ShopModelTest, SaleEndsWithWindowUnlessGoodsAreSoldElsewhere) {
  constexpr int InWindow = 1, SoldOut = 2, InWardrobe = 3, ThroughLink = 4, Unknown = 5,
                ForPlayersWithoutGems = 2101;
  // Goods 2 omit buyLeft, which counts as sold out. Goods 5 are never pushed and so stay unknown.
  Push("shop.goods.sync", R"({"goods": [{"goodsId": 1, "buyLeft": -1}, {"goodsId": 2},
    {"goodsId": 3, "buyLeft": 1, "display": [{"itemId": 5101}]}, {"goodsId": 4, "buyLeft": 1},
    {"goodsId": 2101, "buyLeft": -1}]})");
  Push("game.item.res.source.sync", R"({"itemList": [{"id": 5101, "goodsId": 3}]})");
  const auto getState = [](const std::vector<std::int32_t>& goodsIds) {
    return core::Context::Services<ShopManager>().GetSaleState(goodsIds);
  };
  // The order matters: the first shop puts goods 1 in a window, and the second takes them out
  // again. Goods 4 are in neither, yet stay on sale throughout.
  for (const char* goodsIds : {"1, 2, 3, 2101", "2"}) {
    Push("game.shop.sync", fmt::format(R"({{"tabs": [{{"tabId": 3, "windows": [
                                             {{"windowId": 103, "goodsIds": [{}]}}]}}]}})",
                                       goodsIds));
    const bool isOpen = std::string_view(goodsIds) != "2";
    EXPECT_EQ(getState({InWindow}), isOpen ? SaleState::OnSale : SaleState::Ended);
    // Sold-out goods do not decide the state of a group as long as others in it are not sold out:
    // the pair is OnSale in the first round and Ended in the second.
    EXPECT_EQ(getState({InWindow, SoldOut}), getState({InWindow}));
    EXPECT_EQ(getState({SoldOut}), SaleState::SoldOut);
    EXPECT_EQ(getState({Unknown}), SaleState::Ended);
    for (const int id : {InWardrobe, ThroughLink, ForPlayersWithoutGems})
      EXPECT_EQ(getState({id}), SaleState::OnSale) << id;
  }
}

TEST_F(ShopModelTest, AthletePacksAreNamedAfterTheirAthletes) {
  Push("shop.goods.sync", R"({"goods": [
    {"goodsId": 1, "display": [{"itemId": 102}, {"itemId": 5020132}, {"itemId": 901}]},
    {"goodsId": 2, "display": [{"itemId": 1002}]}, {"goodsId": 3, "display": [{"itemId": 901}]}]})");
  // The key does not follow the order of GoodsIds, where 2 precedes 1. Items 102 and 901 add
  // nothing to it, and the unknown goods 77 are skipped.
  EXPECT_EQ(ShopHandler::GetDoubleAnimalKey({.GoodsIds = {2, 1, 3, 77}}), "5020132_1002");
}

class QuickPurchaseTest : public ShopModelTest {
 protected:
  // Closes what a test left open, so that FindOpen in the next test cannot find a stale dialog.
  ~QuickPurchaseTest() override { core::Dialog<>::CloseAllDialogs(); }

  static void SetGems(int count) {
    Push("game.item.sync", fmt::format(R"({{"currencyBalance": {{"901": {}}}}})", count));
  }
  static void SellGems() {
    // Deliberately not sorted by amount, so picking the first match in order of arrival would fail
    // the tests.
    Push("shop.goods.sync", R"({"goods": [
      {"goodsId": 2103, "styleId": "item", "buyLeft": -1, "display": [{"itemId": 901, "itemCnt": 980}]},
      {"goodsId": 2101, "styleId": "item", "buyLeft": -1, "display": [{"itemId": 901, "itemCnt": 60}]},
      {"goodsId": 2102, "styleId": "item", "buyLeft": -1, "display": [{"itemId": 901, "itemCnt": 300}]}]})");
  }
  // Returns the id of the goods on offer, or 0, and closes the offer.
  static int GetOffer() {
    auto* const offer = core::FindOpen<QuickPurSingleDialog>();
    // The id is read before the dialog closes, since the view model is reached through it.
    const int id =
        offer ? offer->GetComponentInChildren<ShopGoodsItemBase>()->GetViewModel()->GoodsId : 0;
    if (offer) offer->Close();
    return id;
  }
};

TEST_F(QuickPurchaseTest, OffersSmallestSufficientGoods) {
  QuickPurchaseHandler::HandlerResLack({901, 250});
  EXPECT_EQ(GetOffer(), 0);
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  SellGems();
  // The smallest pack that covers the lack wins: 61 exceeds 60, so the pack of 300 is offered.
  // Beyond 980 the largest is offered although it falls short, and a lack of zero or less offers
  // nothing.
  const std::pair<int, int> cases[] = {{1, 2101},   {60, 2101},   {61, 2102}, {300, 2102},
                                       {301, 2103}, {2000, 2103}, {0, 0},     {-5, 0}};
  for (const auto& [lack, goods] : cases) {
    EXPECT_EQ(QuickPurchaseHandler::TryQuickPurchase({901, lack}), goods != 0) << lack;
    EXPECT_EQ(GetOffer(), goods) << lack;
  }
  Push("game.goods.change", R"({"goodsId": 2102, "buyLeft": 0})");
  QuickPurchaseHandler::HandlerResLack({901, 250});
  EXPECT_EQ(GetOffer(), 2103) << "must offer nothing that is sold out";
}

TEST_F(QuickPurchaseTest, ConvertsOtherResourceIfNoGoodsFit) {
  SetGems(24);
  QuickPurchaseHandler::HandlerResLack({101, 250});  // 100 milk cost 8 gems
  auto* question = core::FindOpen<ShopConfirmDialog>();
  ASSERT_TRUE(question);
  question->OnConfirmClick();
  // The lack of 250 is rounded up to 300, three lots of 100, which cost 24 gems and use up the
  // balance exactly.
  EXPECT_EQ(TakeRequests(1),
            Requests{R"(shop.item.convert {"consumeId":901,"convertId":101,"convertCnt":300})"});
  // Milk from another source does not answer the request. Otherwise the player could pay twice.
  Push("game.item.sync", R"({"currencyBalance": {"101": 60}})");
  Run(0.1);
  QuickPurchaseHandler::HandlerResLack({101, 250});
  core::FindOpen<ShopConfirmDialog>()->OnConfirmClick();
  QuickPurchaseHandler::HandlerResLack({101, 100});
  core::FindOpen<ShopConfirmDialog>()->OnConfirmClick();
  // Only the conversion of 100 is sent. The repeated one for 300 is held back while its first
  // request is unanswered, but a different amount is not blocked.
  EXPECT_EQ(TakeRequests(1),
            Requests{R"(shop.item.convert {"consumeId":901,"convertId":101,"convertCnt":100})"});
  // A player who has too few gems is offered more.
  SellGems();
  // 301 rounds up to 400, which costs 32 gems. The player has 24, and the smallest pack of 60
  // covers the missing 8.
  QuickPurchaseHandler::HandlerResLack({101, 301});
  core::FindOpen<ShopConfirmDialog>()->OnConfirmClick();
  EXPECT_EQ(GetOffer(), 2101);
}

}  // namespace
}  // namespace racer::economy
