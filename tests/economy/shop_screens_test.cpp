/*
 * Checks the shop from the cards on the screen to the payment. ShoppingTest plays a whole game
 * against the server, with real purchases and balances, and ShopPanelTest shows the shop's panel
 * alone and pushes goods and windows itself. Goods and windows arrive in separate pushes: windows
 * name goods by id, and views have to follow whichever changes. Purchases pass through a
 * confirmation dialog or the store sheet, and a dialog that is already open must cope with goods
 * that sell out, change their price or end. The helpers at the top find views anywhere in the
 * scene.
 */
#include "athletes/boutique/boutique_screens.h"
#include "athletes/roster/athlete_detail_dialog.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/kits/string_kit.h"
#include "core/loading/loading_panel.h"
#include "economy/collect/resource_ui_updater.h"
#include "economy/payment/store_sheet_dialog.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/source_manager.h"
#include "economy/shop/quick_pur_dialogs.h"
#include "economy/shop/shop_confirm_dialog.h"
#include "economy/shop/shop_dialog.h"
#include "economy/shop/shop_ex_banner.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/shop_pack_dialogs.h"
#include "economy/shop/shop_panel.h"
#include "economy/shop/shop_window_home_packs.h"
#include "economy/shop/skin_pack_spine_item.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"
#include "engine/widgets/list_view.h"
#include "net/push/receive_push.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/battle_pass/battle_pass_screens.h"
#include "progression/battle_pass/battle_pass_shop_items.h"
#include "roster/athletes/athlete.h"
#include "server/athletes.h"
#include "server/items.h"
#include "server/route.h"
#include "support/game_test.h"
#include "support/player_test.h"
#include "ui/home/home_ui.h"
#include "ui/redirect/redirect_manager.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::economy {
namespace {

// Includes inactive objects, so callers that want what the player sees must filter the result. The
// order follows the roots of the scene, and the list is empty if there is no match.
template <class T>
std::vector<T*> FindAll() {
  std::vector<T*> all;
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    const auto found = root->GetComponentsInChildren<T>(true);
    all.insert(all.end(), found.begin(), found.end());
  }
  return all;
}

// Cards can exist without goods, so the view model is tested before its id is read. Inactive cards
// are passed over, since they may still hold goods that they showed earlier. Returns null if the
// goods are not on display.
ShopGoodsItemBase* FindCard(std::int32_t goodsId) {
  for (auto* const card : FindAll<ShopGoodsItemBase>()) {
    const Goods& goods = card->GetViewModel();
    if (goods && goods->GoodsId == goodsId && card->IsActiveAndEnabled()) return card;
  }
  return nullptr;
}

// An object counts as shown only if its parents are active too. An object of this name must exist
// below the view, because the result of the search is used directly.
bool IsShown(const engine::Component& view, std::string_view name) {
  return view.GetObject().Find(name)->IsActiveInHierarchy();
}

// Changes the balances as the request lists, without announcing rewards.
constexpr SocketEvent<pb::ItemChangeResp, No> Give{"test.give"};
// Counts may be negative: the tests use this route both to fill up a balance and to take gems
// away.
const server::Route give(
    Give, +[](server::Player& player, const server_api_params::ItemChangeResp& request) {
      server::ChangeBalances(player, request.changes());
    });

// A player at home who buys from the real server.
class ShoppingTest : public test::GameTest {
 protected:
  // Item ids and goods ids are separate ranges that may overlap. Token and FreeMilk are both 1301,
  // but the first is looked up as a balance and the second as a card.
  static constexpr int Coin = 201, Gem = 901, Token = 1301, FreeMilk = 1301, DailyCapsule = 1303,
                       Gems500 = 2102, TenTokens = 3302;

  // UnlockShop is handed to the base class, so the player is prepared before the scene loads.
  // Afterwards both currencies are brought to 2000, which the expected balances of the tests below
  // start from.
  ShoppingTest() : GameTest(&UnlockShop) {
    engine::Scene::Instance().Load("First");
    EXPECT_TRUE(WaitFor(IsHome));
    Run(3);
    while (core::Dialog<>::IsAnyOpen()) {  // offers open one after the other
      core::Dialog<>::CloseAllDialogs();
      Run(2);
    }
    pb::ItemChangeResp gift;
    for (const int item : {Coin, Gem}) {
      pb::Reward& reward = *gift.add_changes();
      reward.set_itemid(item);
      // Sends the difference rather than the target: a player with 300 coins gets 1700, and one
      // with 2500 loses 500.
      reward.set_itemcnt(2000 - ResHandler::GetResCnt(item));
    }
    net::WsClient::Instance().SendEvent(Give, gift);
    // Both changes travel in one request, and gems are the last entry, so their arrival is what
    // the test waits for.
    EXPECT_TRUE(WaitFor([] { return ResHandler::GetResCnt(Gem) == 2000; }));
    ui::HomeUI::InsHome()->ShopScrollToOrOpen(1);
    Run(1);
  }

  // Runs on the server's copy of the player. It is static because the constructor passes it on as
  // a plain function pointer.
  static void UnlockShop(server::Player& player) {
    constexpr int Experience = 501, Enough = 541;  // so much experience unlocks all goods
    server::FinishGuides(player);
    server::Rewards reward;
    server::AddReward(reward, Experience, Enough);
    server::ChangeBalances(player, reward);
    for (const int model : {502, 802, 1402})
      server::AddAthlete(player, model);  // whose skins the shop sells
  }

  // Each counter on the screen must show the current balance.
  void ExpectTrueCounters() {
    // Gives flying icons time to land, since a counter lags behind the balance until then.
    Run(5);
    int counted = 0;
    for (const auto* counter : FindAll<CurrencyUpdater>()) {
      // FindAll also returns counters on hidden screens, which need not be up to date.
      if (!counter->IsActiveAndEnabled()) continue;
      const auto& text = *counter->GetObject().Find("currencyText")->GetComponent<engine::Text>();
      const std::int32_t balance = ResHandler::GetResCnt(counter->GetResourceType());
      EXPECT_EQ(text.GetText(), core::StringKit::NumberFormat(balance));
      ++counted;
    }
    // Without this minimum, the check would pass if the loop had found no counter.
    EXPECT_GE(counted, 3);
  }
  // A purchase can hold the player back in two ways, by switching input off or by showing the
  // loading panel. Either one counts as locked.
  static bool IsLocked() {
    return !engine::IsInterfaceInputOn() || core::LoadingPanel::IsShowLoading();
  }
  // Polls the server's log of requests until the event turns up, and returns false if it does not
  // come in time. The whole batch is read in each poll, so a match in the middle does not end the
  // loop early.
  bool HasAsked(const std::string& event) {
    return WaitFor([&] {
      for (const std::string& line : server->TakeRequestLog()) hasAsked |= line == event;
      return hasAsked;
    });
  }
  // Remembers a match from one poll to the next and is not reset. A test can therefore wait for
  // one event only.
  bool hasAsked = false;
};

// Free goods light a dot until they are claimed, however many coins the player has.
TEST_F(ShoppingTest, FreeGoodsShowRedDot) {
  // Counts the dots behind the shop's tab button, which gathers those of the goods inside.
  const auto countDots = [] {
    return core::Context::Services<ui::RedDotManager>().GetDotNum(ui::RedDotConst::ShopTabBtn);
  };
  const auto* const card = FindCard(FreeMilk);
  ASSERT_TRUE(card);
  EXPECT_TRUE(IsShown(*card, "redDot"));
  FindCard(FreeMilk)->OnButtonClick();
  auto* const question = core::FindOpen<ShopConfirmDialog>();
  const auto getText = [&](std::string_view name) {
    return question->GetObject().Find(name)->GetComponent<engine::Text>()->GetText();
  };
  EXPECT_EQ(getText("skuPriceText"), engine::Localise("label_store_free"));
  question->OnConfirmClick();
  // The card stays the same object after the purchase and just switches its view, so the pointer
  // from before remains usable.
  ASSERT_TRUE(WaitFor([&] { return IsShown(*card, "purchasedView"); }));
  EXPECT_FALSE(IsShown(*card, "redDot"));
  // The player could also pay for the daily capsule with coins, but goods with a price must not
  // light the dot.
  EXPECT_EQ(countDots(), 0);
}

TEST_F(ShoppingTest, CapsuleCanBeBoughtOnceADay) {
  const std::int32_t tokens = ResHandler::GetResCnt(Token);
  const auto* const card = FindCard(DailyCapsule);
  ASSERT_TRUE(card);
  FindCard(DailyCapsule)->OnButtonClick();
  core::FindOpen<ShopConfirmDialog>()->OnConfirmClick();
  ASSERT_TRUE(WaitFor([&] { return IsShown(*card, "purchasedView"); }));
  // The capsule costs 1500, so 500 of the 2000 coins remain.
  EXPECT_EQ(ResHandler::GetResCnt(Coin), 500);
  EXPECT_EQ(ResHandler::GetResCnt(Token), tokens + 1);
  EXPECT_FALSE(IsShown(*card, "costView"));
  ExpectTrueCounters();
  // A click on a card that is sold out must not open the confirmation again.
  FindCard(DailyCapsule)->OnButtonClick();
  EXPECT_FALSE(core::IsOpen<ShopConfirmDialog>());
  const auto getPlate = [](std::int32_t goodsId) {
    return FindCard(goodsId)->GetObject().Find("purchasedText")->GetComponent<engine::Text>();
  };
  // Both cards can no longer be bought, but for different reasons: the capsule returns another
  // day, while the cap belongs to the player for good.
  EXPECT_EQ(getPlate(DailyCapsule)->GetText(), engine::Localise("ui_sold_out"));
  constexpr int FirstCap = 5101;  // every new player has it
  EXPECT_EQ(getPlate(FirstCap)->GetText(), engine::Localise("label_owned"));
}

TEST_F(ShoppingTest, EachSizeOfAPackHasItsOwnPicture) {
  constexpr int Packs[] = {2101, 2102, 2103, 2104, 2105, 2106, 3101, 3102, 3103, 3201, 3202, 3203};
  // A set drops duplicates, so it has as many entries as there are packs only if no two packs
  // share a picture.
  std::set<const engine::Sprite*> pictures;
  for (const int goodsId : Packs) {
    const auto* const card = FindCard(goodsId);
    ASSERT_TRUE(card) << goodsId;
    pictures.insert(card->GetRewardImage()->GetSprite().Get());
  }
  EXPECT_EQ(pictures.size(), std::size(Packs));
  constexpr int OneCapsule = 3301, OneCapsuleOnOffer = 1303;
  const auto getPicture = [&](int goodsId) {
    return FindCard(goodsId)->GetRewardImage()->GetSprite().Get();
  };
  // The daily offer and the regular goods contain the same single capsule and must look alike.
  EXPECT_EQ(getPicture(OneCapsuleOnOffer), getPicture(OneCapsule));
}

TEST_F(ShoppingTest, MissingGemsAreOfferedAndBoughtInStore) {
  ui::HomeUI::InsHome()->ShopScrollToOrOpen(3);
  pb::ItemChangeResp loss;
  // Takes 1700 of the 2000 gems away, so that 300 are left and the tokens are out of reach.
  loss.add_changes()->set_itemid(Gem);
  loss.mutable_changes(0)->set_itemcnt(-1700);
  net::WsClient::Instance().SendEvent(Give, loss);
  ASSERT_TRUE(WaitFor([] { return ResHandler::GetResCnt(Gem) == 300; }));
  FindCard(TenTokens)->OnButtonClick();
  core::FindOpen<ShopConfirmDialog>()->OnConfirmClick();
  auto* const offer = core::FindOpen<QuickPurSingleDialog>();
  ASSERT_TRUE(offer);
  auto* const pack = offer->GetComponentInChildren<ShopGoodsItemBase>();
  // The tokens cost 540 gems. With 300 in hand, 240 are missing, and the shop must propose this
  // pack to fill the gap.
  EXPECT_EQ(pack->GetViewModel()->GoodsId, Gems500);  // 240 gems are missing

  // Takes the answer as a pointer to a member function, so that a failed and a successful payment
  // go through the same steps. The lock is checked right after the click, before the sheet is
  // open, because a second click in that time must not start another payment.
  const auto pay = [&](void (StoreSheetDialog::*answer)()) {
    pack->OnButtonClick();
    EXPECT_TRUE(IsLocked());
    ASSERT_TRUE(WaitFor([] { return core::IsOpen<StoreSheetDialog>(); }));
    (core::FindOpen<StoreSheetDialog>()->*answer)();
  };
  // After a failure, the server is told, the lock is released and the offer stays open, so the
  // same pack can be tried again.
  pay(&StoreSheetDialog::Fail);
  EXPECT_TRUE(HasAsked("iap.payment.fail"));
  EXPECT_TRUE(WaitFor([] { return !IsLocked(); }));
  EXPECT_TRUE(core::IsOpen<QuickPurSingleDialog>());
  pay(&StoreSheetDialog::Buy);
  ASSERT_TRUE(WaitFor([] { return !core::IsOpen<QuickPurSingleDialog>(); }));
  EXPECT_FALSE(IsLocked());
  // The balance rises by 550, from 300 to 850. The 540 gems for the tokens are not taken, so
  // closing the offer does not repeat the first order.
  EXPECT_EQ(ResHandler::GetResCnt(Gem), 850);
  ExpectTrueCounters();
  // After a purchase, the first return to the app continues the same game, however late it is.
  running->Pause();
  // The clock moves while the game is paused, so Resume sees a long absence. The check for the
  // home follows without a wait, so a restart would be noticed.
  engine::Time::AdvanceManualClock(1000);
  running->Resume();
  EXPECT_TRUE(IsHome());
}

TEST_F(ShoppingTest, OfferThatEndsDuringPaymentIsStillDelivered) {
  constexpr int Starter = 6101, SpringGems = 7404;
  net::ReceivePush("game.shop.sync", R"({"tabs": [{"windows": [
      {"styleId": "home_spring", "goodsIds": [6101, 7404]}]}]})");
  core::Open<ShopSpringDialog>(WindowViewModelsContext{{}, {.GoodsIds = {Starter, SpringGems}}});
  // This is the first item of the dialog, which shows the goods in the order of the ids: the
  // starter pack.
  core::FindOpen<ShopSpringDialog>()->GetComponentInChildren<ShopValentinesItem>()->ClickBtn();
  ASSERT_TRUE(WaitFor([] { return core::IsOpen<StoreSheetDialog>(); }));
  // An empty shop ends the offer while the player is still at the store sheet. The dialog must
  // stay quiet until the payment has been answered.
  net::ReceivePush("game.shop.sync", "{}");
  Run(1);
  EXPECT_FALSE(core::IsOpen<core::TipsDialog>()) << "must not look as if the payment were lost";
  core::FindOpen<ShopSpringDialog>()->GetComponentInChildren<ShopValentinesItem>()->ClickBtn();
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>()) << "must sell nothing else";
  core::FindOpen<StoreSheetDialog>()->Buy();
  // The pack adds 80 gems to the 2000. Once it is delivered, the dialog closes by itself.
  EXPECT_TRUE(WaitFor([] { return ResHandler::GetResCnt(Gem) == 2080; }));
  EXPECT_TRUE(WaitFor([] { return !core::IsOpen<ShopSpringDialog>(); }));
}

TEST_F(ShoppingTest, PacksOfAFestivalTellSoldOutFromOwned) {
  constexpr int FirstCap = 5101;  // every new player has it
  core::Open<ShopSpringDialog>(WindowViewModelsContext{{}, {.GoodsIds = {Gems500, FirstCap}}});
  // The push leaves out buyLeft, and the goods then count as sold out.
  net::ReceivePush("game.goods.change", fmt::format(R"({{"goodsId": {}}})", Gems500));
  std::vector<std::string> labels;
  for (const auto* item :
       core::FindOpen<ShopSpringDialog>()->GetComponentsInChildren<ShopValentinesItem>()) {
    const auto& button = *item->GetObject().Find("btn");
    labels.push_back(button.GetComponentInChildren<engine::Text>()->GetText());
  }
  // The labels come in the order of the goods ids given to the dialog, so the pack is first and
  // the cap second.
  EXPECT_EQ(labels,
            std::vector({engine::Localise("ui_sold_out"), engine::Localise("label_owned")}));
}

TEST_F(ShoppingTest, StoreShowsNameAndPriceOfTheShop) {
  const auto& shop = core::Context::Services<GoodsManager>();
  const auto getText = [](const engine::SceneObject& view, std::string_view name) {
    return view.Find(name)->GetComponentInChildren<engine::Text>()->GetText();
  };
  // Opens the store sheet for the goods, copies its name and price, and closes it without paying.
  // If no sheet opens, both texts are empty and the comparison fails. The wait at the end matters,
  // because the next order can begin only when the lock is gone.
  const auto order = [&](std::int32_t goodsId) -> std::pair<std::string, std::string> {
    ShopHandler::OnPurchaseClick(shop.GetGoodsViewModel(goodsId));
    if (!WaitFor([] { return core::IsOpen<StoreSheetDialog>(); })) return {};
    const engine::SceneObject& sheet = core::FindOpen<StoreSheetDialog>()->GetObject();
    std::pair found(getText(sheet, "nameText"), getText(sheet, "priceText"));
    core::Close<StoreSheetDialog>();
    EXPECT_TRUE(WaitFor([] { return !IsLocked(); }));
    return found;
  };
  using Product = std::pair<std::string, std::string>;
  EXPECT_EQ(order(Gems500), Product("500 Gems", "$4.99"));
  EXPECT_EQ(order(1101), Product("Treasure chest", "$4.99"));
  EXPECT_EQ(order(6101), Product("Starter", "$0.99"));
  // The name of the pass depends on the season, so it is read from the card instead of being
  // written here.
  const auto& pass = FindAll<progression::BattlePassShopItemBase>().at(0)->GetObject();
  EXPECT_EQ(order(1201), Product(getText(pass, "titleParent"), "$9.99"));
  engine::Localisation::Instance().SetLanguage("de");
  EXPECT_EQ(order(1101).first, "Schatztruhe");
  // Visits all goods that are sold for real money. A text without a translation would show its
  // key, such as "label_owned", so an underscore gives it away.
  for (const auto& [id, goods] : shop.ViewModelDict) {
    if (!goods->IsSkuPurchase()) continue;
    const std::string title = ShopHandler::GetTitle(*goods);
    EXPECT_TRUE(!title.empty() && title.find('_') == title.npos) << goods->Sku << ": " << title;
  }
  // The language belongs to a singleton, so it is set back for whatever runs next.
  engine::Localisation::Instance().SetLanguage("en");
}

TEST_F(ShoppingTest, SeasonPassIsSoldOnceThenOpens) {
  constexpr int Pass = 1201;
  auto* const card = FindAll<progression::BattlePassShopItemBase>().at(0);
  ASSERT_EQ(card->GetViewModel()->GoodsId, Pass);
  // Before the purchase, a click on the card leads to the offer. After it, the same click must
  // open the pass itself.
  card->OnButtonClick();
  EXPECT_TRUE(core::IsOpen<progression::BattlePassPayDialog>());
  core::Dialog<>::CloseAllDialogs();
  ShopHandler::OnPurchaseClick(card->GetViewModel());
  ASSERT_TRUE(WaitFor([] { return core::IsOpen<StoreSheetDialog>(); }));
  core::FindOpen<StoreSheetDialog>()->Buy();
  ASSERT_TRUE(WaitFor([&] { return IsShown(*card, "purchasedView"); }));
  EXPECT_FALSE(IsLocked());
  card->OnButtonClick();
  EXPECT_TRUE(core::IsOpen<progression::BattlePassDialog>());

  // The card is looked up again at each call, because a new season may replace the view.
  const auto getTitle = [&] {
    const auto* const shown = FindAll<progression::BattlePassShopItemBase>().at(0);
    const auto& title = *shown->GetObject().Find("titleParent");
    return title.GetComponentInChildren<engine::Text>()->GetText();
  };
  const std::string title = getTitle();
  // The season after the current one is computed from the running pass, so the test does not
  // depend on which season the server starts with.
  const int next = core::Context::Services<progression::BattlePassManager>().GetNowBp()->Sid + 1;
  net::ReceivePush("game.battlepass.sync", fmt::format(R"({{"sid": {}}})", next));
  Run(0.1);
  EXPECT_NE(getTitle(), title) << "must offer the pass of the next season";
}

TEST_F(ShoppingTest, LinksOpenShopSectionsAndOffers) {
  const auto& links = *core::Context::GetApplicationCtx()->GetService<ui::RedirectManager>();
  // Closes what is open before following the link, so that a dialog found afterwards must come
  // from this link.
  const auto go = [&](ui::RedirectType type, const char* data) {
    core::Dialog<>::CloseAllDialogs();
    links.DoRedirect(type, data);
    Run(1);
  };
  // Returns the id of the section whose button is highlighted, or 0 if no visible button is.
  const auto getChosen = [] {
    for (const auto* button : FindAll<TabBtn>()) {
      if (button->IsActiveAndEnabled() && IsShown(*button, "selectBtn")) return button->TabId;
    }
    return 0;
  };
  go(ui::RedirectType::Shop, R"({"TabId": 4})");
  EXPECT_EQ(getChosen(), 4);
  // A link without data opens the shop but keeps the section that was chosen before.
  go(ui::RedirectType::Shop, "");
  EXPECT_EQ(getChosen(), 4);
  // After another screen has closed, the shop still shows the same section.
  go(ui::RedirectType::Shop, R"({"TabId": 2})");
  core::Open<athletes::BoutiqueDialog>(athletes::BoutiqueCtx{});
  Run(1);
  core::Dialog<>::CloseAllDialogs();
  Run(1);
  EXPECT_EQ(getChosen(), 2);
  go(ui::RedirectType::DiscountGift, R"({"WindowId": 106})");
  EXPECT_TRUE(core::IsOpen<ShopDiscountGiftDialog>());
  // Unlike the shop, an offer needs to be named: without a window id, nothing opens.
  go(ui::RedirectType::DiscountGift, "");
  EXPECT_FALSE(core::IsOpen<ShopDiscountGiftDialog>());
  go(ui::RedirectType::NewBeast, R"({"GoodId": 6201})");
  EXPECT_TRUE(core::IsOpen<ShopNewBeastAnimalDialog>());
  // No goods have the id 77, so the link must not open a dialog, not even an empty one.
  go(ui::RedirectType::NewBeast, R"({"GoodId": 77})");
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);
  // Links on a screen that hides the home work, too.
  athletes::AthleteDetailDialogCtx details;
  details.AthleteId = core::Context::Services<roster::Athlete>().MainAthleteId;
  core::Open<athletes::AthleteDetailDialog>(std::move(details));
  Run(0);
  EXPECT_FALSE(ui::HomeUI::InsHome()->OnShowing());
  // Calls the manager directly, because the helper would close the dialog first and so bring back
  // the home by itself.
  links.DoRedirect(ui::RedirectType::Shop, R"({"TabId": 3})");
  Run(1);
  EXPECT_TRUE(ui::HomeUI::InsHome()->OnShowing());
  EXPECT_EQ(getChosen(), 3);
  // The message about a missing item leads to a screen where the player can get more of it.
  ResSourceHandler::ResNotEnoughTip(core::ResType::TrainCoin);
  // The button leaves the shop for another screen. The next link must find its way back from
  // there.
  core::FindOpen<core::CommonMsgDialog>()->OnPositiveBtnClick();
  go(ui::RedirectType::Shop, R"({"TabId": 1})");
  EXPECT_EQ(getChosen(), 1);
  // The lobby had no room for these offers.
  net::ReceivePush("game.shop.sync", R"({"tabs": [{"tabId": 7, "tabType": 3, "windows": [
      {"windowId": 207, "goodsIds": [7201, 7202]}, {"windowId": 107, "goodsIds": [7101]}]}]})");
  // Two windows arrive in one tab, and each link must choose its own by window id. The dialog for
  // two athletes is found by name, which contains their models.
  go(ui::RedirectType::AnimalPack, R"({"WindowId": 207})");
  EXPECT_TRUE(core::FindOpenNamed("ShopDoubleAnimal102_1002Dialog"));
  go(ui::RedirectType::SkinPack, R"({"WindowId": 107})");
  EXPECT_TRUE(core::IsOpen<ShopSkinPackDialog>());
}

// Shows only the shop's panel. The test acts as the server.
class ShopPanelTest : public test::PlayerTest {
 protected:
  // Builds the panel straight from its template on an empty page, so neither a home nor a dialog
  // stack surrounds it.
  ShopPanelTest() {
    engine::SceneObject& page = engine::SceneObject::CreateRect("page");
    page.AddComponent<engine::Canvas>();
    shop = &engine::Instantiate(*engine::FindTemplate<ShopDialog>("Dialogs/ShopDialog"), &page);
  }
  // Each window is written as its style and goods: "grid 1 2 3".
  static void PushShop(const std::vector<std::vector<std::string>>& tabs) {
    // Each window text needs a space after its style, because the text is split there. "grid 1 2
    // 3" gives the style "grid" and the goods "1,2,3". Tab ids start at 1, and a window id
    // combines both positions: the second window of the first tab is 201, and the first window of
    // the second tab is 102. The push replaces the whole shop, so tabs that are left out
    // disappear.
    std::string all;
    for (std::size_t t = 0; t < tabs.size(); ++t) {
      std::string windows;
      for (std::size_t w = 0; w < tabs[t].size(); ++w) {
        std::string text = tabs[t][w];
        const std::size_t space = text.find(' ');
        std::string goods = text.substr(space + 1);
        std::replace(goods.begin(), goods.end(), ' ', ',');
        windows += fmt::format(R"({}{{"windowId": {}, "styleId": "{}", "goodsIds": [{}]}})",
                               w ? "," : "", (w + 1) * 100 + t + 1, text.substr(0, space), goods);
      }
      all += fmt::format(
          R"({}{{"tabId": {}, "tabType": 1, "styleId": "list", "displayNavbar": 1, "windows": [{}]}})",
          t ? "," : "", t + 1, windows);
    }
    Push("game.shop.sync", R"({"tabs": [)" + all + "]}");
  }
  // Creates goods with the ids from 1 to count. Each can be bought once, for 5 of item 201. The
  // push is the complete state: goods beyond the count are gone afterwards, and goods that were
  // sold out are available again.
  static void PushGoods(int count, const char* style = "item") {
    std::string goods;
    for (int i = 1; i <= count; ++i) {
      goods += fmt::format(R"({}{{"goodsId": {}, "styleId": "{}", "buyLeft": 1, "maxCnt": 1,
        "price": {{"itemId": 201, "itemCnt": 5}}, "display": [{{"itemId": 101, "itemCnt": 5}}]}})",
                           i > 1 ? "," : "", i, style);
    }
    Push("shop.goods.sync", R"({"goods": [)" + goods + "]}");
  }
  // Returns the kinds of the visible children: "item item filler".
  std::string List(std::string_view parent) {
    // Views are refreshed some time after a push, so the game has to run before the children are
    // read.
    Run(0.1);
    std::string names;
    for (const engine::SceneObject* child : shop->GetObject().Find(parent)->GetChildren()) {
      if (!child->IsActive()) continue;
      const std::string& name = child->GetName();
      // Cuts out the part between the last underscore and the bracket: a name such as
      // "x_item(Clone)" gives "item". Without an underscore, the unsigned arithmetic wraps round
      // to 0, and the part before the bracket is taken.
      names += name.substr(name.rfind('_') + 1, name.find('(') - name.rfind('_') - 1) + " ";
    }
    return names;
  }
  // Looks at visible buttons only and returns the section as text, so that a series of results can
  // be joined into one string.
  std::string GetChosen() {
    for (const auto* button : shop->GetComponentsInChildren<TabBtn>()) {
      if (IsShown(*button, "selectBtn")) return std::to_string(button->TabId);
    }
    return "none";
  }

  // The scene owns the panel, and this is just a reference to it.
  engine::Ref<ShopDialog> shop;
};

TEST_F(ShopPanelTest, FollowsServerAndReusesViews) {
  PushGoods(5);
  // Rows hold three cells, so four goods need two fillers. The second window has a style without a
  // view and must not disturb the first.
  PushShop({{"grid 1 2 3 4", "unknown 1"}, {"grid 5"}});
  EXPECT_EQ(List("windowPanel"), "item item item item filler filler ");
  // The reference tells later whether the view still exists. A rebuilt panel would show the same
  // goods, but on a new card.
  const engine::Ref<ShopGoodsItemBase> card = FindCard(1);
  PushShop({{"grid 2 1"}, {"grid 5"}});
  EXPECT_EQ(List("windowPanel"), "item item filler ");
  EXPECT_TRUE(card);
  EXPECT_EQ(FindAll<ShopTabView>().size(), 2u);
  // Goods may arrive after the windows that name them, or be missing.
  PushShop({{"grid 1 6"}});
  // Goods 6 are not known yet, so their place is filled until the next push delivers them.
  EXPECT_EQ(List("windowPanel"), "item filler filler ");
  EXPECT_EQ(FindAll<ShopTabView>().size(), 1u);
  PushGoods(6);
  EXPECT_EQ(List("windowPanel"), "item item filler ");
  PushGoods(5);
  EXPECT_EQ(List("windowPanel"), "item filler filler ");

  // A pack disappears when it is sold out, and its window with the last pack.
  PushGoods(2, "bundle");
  PushShop({{"bundle 1 2"}});
  // Packs stand alone and get no fillers, so one that sells out leaves no gap.
  EXPECT_EQ(List("windowPanel"), "bundle bundle ");
  Push("game.goods.change", R"({"goodsId": 2, "buyLeft": 0})");
  EXPECT_EQ(List("windowPanel"), "bundle ");
  Push("game.goods.change", R"({"goodsId": 1, "buyLeft": 0})");
  // With the last window, the tab itself is gone too, not just its contents.
  EXPECT_EQ(List("tabRectTransform"), "");
}

TEST_F(ShopPanelTest, ButtonsAndScrollingSelectSections) {
  PushGoods(60);
  std::vector<std::vector<std::string>> tabs(3, {"grid"});
  // Spreads 60 goods over three tabs: 1 to 20, 21 to 40 and 41 to 60. The integer division puts 20
  // into the first and 21 into the second.
  for (int i = 1; i <= 60; ++i) tabs[(i - 1) / 20][0] += " " + std::to_string(i);
  PushShop(tabs);
  Run(0.1);
  EXPECT_EQ(GetChosen(), "1");
  auto& scroll = *shop->GetObject().Find("scrollView")->GetComponent<engine::ScrollView>();
  shop->ScrollTo(3);
  Run(1);
  EXPECT_EQ(GetChosen(), "3");
  // The position runs from 1 at the top to 0 at the bottom.
  EXPECT_LT(scroll.GetVerticalPosition(), 0.35f);
  // No section has this id, so the choice stays where it was.
  shop->ScrollTo(99);
  Run(1);
  EXPECT_EQ(GetChosen(), "3");
  // When scrolling down, a section is chosen once it fills 70 percent of the view. When scrolling
  // up, it is chosen once 70 percent of it is below the upper edge.
  std::string chosen;
  float at = scroll.GetVerticalPosition();
  // The path goes down from 0.95 to 0.2 and up again. The switch points depend on the direction:
  // on the way down, section 2 is still chosen at 0.3, while on the way up, section 3 is still
  // chosen at 0.45.
  for (const float place : {0.95f, 0.7f, 0.6f, 0.3f, 0.2f, 0.45f, 0.55f, 0.85f, 0.95f}) {
    // Moves like a finger, by at most 0.02 in a frame, so the panel sees the direction and each
    // threshold on the way. From 0.95 to 0.7 this takes 13 steps.
    while (std::abs(place - at) > 0.001f) {
      at += std::clamp(place - at, -0.02f, 0.02f);
      scroll.SetVerticalPosition(at);
      Run(0);
    }
    chosen += GetChosen();
  }
  // One digit for each place: 1 at 0.95 and 0.7, 2 at 0.6 and 0.3, 3 at 0.2 and 0.45, then 2 at
  // 0.55 and 0.85, and 1 at 0.95.
  EXPECT_EQ(chosen, "112233221");
}

TEST_F(ShopPanelTest, BannerShowsPacksAsPages) {
  engine::SceneObject* const page = shop->GetObject().GetParent();
  auto& banner = engine::Instantiate(*engine::FindTemplate<ShopExBanner>("shop/ex_banner"), page);
  int bought = 0;
  // Makes one window for each page, with the ids 108, 208 and so on, and one pack in each. With 0,
  // the tab remains but has no windows.
  const auto push = [](int pages) {
    std::string windows;
    for (int i = 1; i <= pages; ++i) {
      windows += fmt::format(R"({}{{"windowId": {}, "styleId": "bundle", "goodsIds": [{}]}})",
                             i > 1 ? "," : "", i * 100 + 8, i);
    }
    Push("game.shop.sync",
         R"({"tabs": [{"tabId": 8, "tabType": 4, "windows": [)" + windows + "]}]}");
  };
  // Writes one mark for each visible slot, so the length of the text shows the number of pages and
  // the plus shows the chosen one.
  const auto chosen = [&] {
    std::string marks;
    for (const auto* slot : banner.GetComponentsInChildren<ShopExBannerSlot>()) {
      marks += IsShown(*slot, "selected") ? "+" : "-";
    }
    return marks;
  };
  PushGoods(3, "bundle");
  push(3);
  banner.SetUp([&] { ++bought; });
  Run(1);
  EXPECT_EQ(chosen(), "+--");
  // Three pages lie at 0, 0.5 and 1, so the marks change halfway between them, at 0.25 and 0.75.
  // Exactly on the border, the earlier page keeps the mark.
  const std::pair<float, const char*> places[] = {
      {0.26f, "-+-"}, {0.25f, "+--"}, {0.75f, "-+-"}, {0.76f, "--+"}, {1.0f, "--+"}};
  for (const auto& [place, marks] : places) {
    banner.OnScrollPositionChanged({place, 0});
    EXPECT_EQ(chosen(), marks) << place;
  }
  push(2);
  Run(0.1);
  EXPECT_EQ(chosen(), "+-");
  push(1);
  Run(0.1);
  // A single page needs no marks.
  EXPECT_EQ(chosen(), "");
  // The callback passed to SetUp must run once for a successful payment.
  core::Bus().Publish(EventIapSuccess{});
  EXPECT_EQ(bought, 1);
  push(0);
  Run(0.1);
  EXPECT_FALSE(IsShown(banner, "osa"));

  // A confirmation dialog that has opened without packs does not add packs later.
  core::Open<ShopConfirmDialog>(ShopConfirmCtx{{}, "item", {101, 5}});
  push(2);
  Run(0.5);
  EXPECT_FALSE(IsShown(*core::FindOpen<ShopConfirmDialog>(), "exBanner"));
  core::Dialog<>::CloseAllDialogs();
}

TEST_F(ShopPanelTest, BannerKeepsItsOfferWhenOthersSellOut) {
  auto& banner = engine::Instantiate(*engine::FindTemplate<ShopExBanner>("shop/ex_banner"),
                                     shop->GetObject().GetParent());
  PushGoods(3, "bundle");
  Push("game.shop.sync", R"({"tabs": [{"tabId": 8, "tabType": 4, "windows": [
      {"windowId": 108, "styleId": "home_discount_1", "goodsIds": [1]},
      {"windowId": 208, "styleId": "bundle", "goodsIds": [2]},
      {"windowId": 308, "styleId": "bundle", "goodsIds": [3]}]}]})");
  banner.SetUp({});
  Run(1);
  auto& pages = *banner.GetComponentInChildren<engine::ListView>();
  // Rows count from 0, so this is the page with goods 3.
  pages.JumpTo(2);
  Run(0.1);
  // Returns the goods on the visible page.
  const auto shown = [&] {
    std::vector<std::int32_t> goods;
    const engine::SceneObject& page = *pages.FindRow(pages.GetFirstVisible());
    for (const auto* card : page.GetComponentsInChildren<ShopGoodsItemBase>()) {
      if (card->GetObject().IsActiveInHierarchy()) goods.push_back(card->GetViewModel()->GoodsId);
    }
    return goods;
  };
  EXPECT_EQ(shown(), std::vector{3});
  // The page in front of the visible one vanishes, and goods 3 move from row 2 to row 1. The
  // banner must follow them instead of keeping the row number.
  Push("game.goods.change", R"({"goodsId": 2, "buyLeft": 0})");
  Run(0.1);
  EXPECT_EQ(pages.GetCount(), 2);
  EXPECT_EQ(shown(), std::vector{3});
  // Now the visible offer itself sells out. The remaining page must still count as an offer.
  Push("game.goods.change", R"({"goodsId": 3, "buyLeft": 0})");
  Run(0.1);
  EXPECT_EQ(pages.GetCount(), 1);
  EXPECT_TRUE(banner.HasOffers());
}

TEST_F(ShopPanelTest, LobbyOfferDisappearsWithItsLastGoods) {
  engine::Instantiate(*engine::FindTemplate("shop/home_offers"), shop->GetObject().GetParent());
  PushGoods(2);
  Push("game.shop.sync", R"({"tabs": [{"tabId": 6, "tabType": 2, "styleId": "home", "windows": [
      {"windowId": 106, "styleId": "home_discount_1", "goodsIds": [1, 2]}]}]})");
  Run(0.1);
  // Inactive objects are found too, so the pointer stays valid for the check after the offer has
  // been hidden.
  const auto* const offer = FindAll<ShopWindowItemHomeDiscountGift>().at(0);
  // The offer must be visible before each sale, with two goods left and with one. It is hidden as
  // soon as both are gone, without waiting for a frame.
  for (const int goodsId : {1, 2}) {
    EXPECT_TRUE(offer->GetObject().IsActive()) << goodsId;
    Push("game.goods.change", fmt::format(R"({{"goodsId": {}, "buyLeft": 0}})", goodsId));
  }
  EXPECT_FALSE(offer->GetObject().IsActive());
}

TEST_F(ShopPanelTest, EndedOfferIsNotSold) {
  engine::Instantiate(*engine::FindTemplate("shop/home_offers"), shop->GetObject().GetParent());
  PushGoods(1);
  Push("game.shop.sync", R"({"tabs": [{"tabId": 6, "tabType": 2, "styleId": "home", "windows": [
      {"windowId": 106, "styleId": "home_discount_1", "goodsIds": [1]}]}]})");
  Run(0.1);
  // Opens the confirmation while the offer still runs. It stays open when the offer ends, and its
  // button is tried at the end.
  ShopHandler::OnPurchaseClick(core::Context::Services<GoodsManager>().GetGoodsViewModel(1));
  Push("game.shop.sync", "{}");
  FindAll<ShopWindowItemHomeDiscountGift>().at(0)->OnButtonClick();  // before the lobby refreshes
  EXPECT_FALSE(core::IsOpen<ShopDiscountGiftDialog>());
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  // Closes the first message, so that the next check can only be met by a new one.
  core::Close<core::TipsDialog>();
  core::FindOpen<ShopConfirmDialog>()->OnConfirmClick();
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  core::Dialog<>::CloseAllDialogs();
}

TEST_F(ShopPanelTest, PlayerMustConfirmNewPrice) {
  Push("game.item.sync", R"({"currencyBalance": {"201": 1000}})");
  PushGoods(1);
  ShopHandler::OnPurchaseClick(core::Context::Services<GoodsManager>().GetGoodsViewModel(1));
  // The price rises from 5 to 500 while the confirmation is open. The player has 1000 coins and
  // can pay either, so a lack of coins cannot be what stops the first click.
  Push("shop.goods.sync", R"({"goods": [{"goodsId": 1, "styleId": "item", "buyLeft": 1,
      "price": {"itemId": 201, "itemCnt": 500}, "display": [{"itemId": 101, "itemCnt": 5}]}]})");
  core::FindOpen<ShopConfirmDialog>()->OnConfirmClick();
  ASSERT_TRUE(core::IsOpen<ShopConfirmDialog>());
  core::FindOpen<ShopConfirmDialog>()->OnConfirmClick();
  // The first click must not order anything, so the log holds a single request, sent by the second
  // click.
  EXPECT_EQ(TakeRequests(1), Requests{R"(shop.buy {"goodsId":1,"count":1})"});
}

TEST_F(ShopPanelTest, OffersFollowPurchases) {
  PushGoods(3);
  // The opener is passed in, because the dialogs differ in type and in the way they are opened.
  // Returns the open dialog with "Shop" in its name.
  const auto open = [](auto opener, std::string style, std::vector<std::int32_t> goods) {
    WindowViewModelsContext context;
    context.WindowViewModel.StyleId = std::move(style);
    context.WindowViewModel.GoodsIds = std::move(goods);
    opener(std::move(context));
    return core::Dialog<>::GetShowingDialog("Shop");
  };
  const auto sell = [](int goodsId) {
    Push("game.goods.change", fmt::format(R"({{"goodsId": {}, "buyLeft": 0}})", goodsId));
  };
  auto* const spring = open([](auto c) { core::OpenOnce<ShopSpringDialog>(c); }, "s", {1, 2});
  // Opening the same offer a second time must not put another dialog on top.
  open([](auto c) { core::OpenOnce<ShopSpringDialog>(c); }, "s", {1, 2});
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  sell(1);
  const auto getStates = [&] {
    std::string states;
    for (const auto* item : spring->GetComponentsInChildren<ShopValentinesItem>()) {
      states += IsShown(*item, "purchased") ? "owned " : "open ";
    }
    return states;
  };
  EXPECT_EQ(getStates(), "owned open ");
  PushGoods(3);
  EXPECT_EQ(getStates(), "open open ") << "must follow new goods of the next day";
  spring->Close();

  // The style of a gift ends with the number of its design.
  for (const auto& [style, isFilled] :
       {std::pair{"home_discount_2", true}, {"home_discount_x", false}}) {
    auto* const gift = open([](auto c) { core::Open<ShopDiscountGiftDialog>(c); }, style, {2});
    EXPECT_EQ(
        gift->GetComponentInChildren<ShopGoodsBundleDiscountGift>()->GetViewModel() != nullptr,
        isFilled);
    gift->Close();
  }

  // The dialog of a pack of two athletes closes when the last of its goods is sold.
  const auto pack = [](auto c) { core::OpenNamed("ShopDoubleAnimal102_1002Dialog", c); };
  open(pack, "p", {2, 3});
  // Goods 3 are still for sale, so the pack stays open.
  sell(2);
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  core::Dialog<>::CloseAllDialogs();
  open(pack, "p", {3});
  // This pack does not contain goods 2, so their sale must not close it.
  sell(2);
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  sell(3);
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);
  // After a reconnect, the server may send only the new state of all goods.
  PushGoods(3);
  open(pack, "p", {3});
  // The goods arrive without buyLeft and so count as sold out, which has to close the dialog just
  // as a single change does.
  Push("shop.goods.sync", R"({"goods": [{"goodsId": 3}]})");
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);
  PushGoods(3);
  // The goods are sold out again before the next dialog gets their view model.
  sell(3);

  // If goods sell out while their offer is open, its button shows a message instead of ordering
  // them.
  core::Open<ShopSkinPackDialog>(
      GoodsViewModelContext{{}, core::Context::Services<GoodsManager>().GetGoodsViewModel(3), 0});
  core::FindOpen<ShopSkinPackDialog>()->OnConfirmClick();
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  core::Dialog<>::CloseAllDialogs();
  PushGoods(3);
  auto* const late =
      open([](auto c) { core::Open<ShopDiscountGiftDialog>(c); }, "home_discount_2", {2});
  sell(2);
  // The cast to a reference throws if another dialog was found, so a wrong type cannot pass
  // unnoticed.
  dynamic_cast<ShopDiscountGiftDialog&>(*late).OnClick();
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  EXPECT_FALSE(core::IsOpen<ShopConfirmDialog>());
}

TEST_F(ShopPanelTest, OpenOfferClosesWhenItsTimeIsOver) {
  // Restores goods and window together, so that each round starts from a running offer, whatever
  // the previous one removed.
  const auto offer = [] {
    PushGoods(2);
    Push("game.shop.sync", R"({"tabs": [{"tabId": 7, "tabType": 3, "styleId": "home", "windows": [
        {"windowId": 107, "styleId": "home_spring", "goodsIds": [1, 2]}]}]})");
  };
  // One dialog is opened from a window and the other from goods, and both must notice that the
  // offer ends. The lambdas capture nothing, so they convert to plain function pointers and fetch
  // their services themselves.
  void (*const openers[])() = {
      [] {
        const auto& shop = core::Context::Services<ShopManager>();
        core::Open<ShopSpringDialog>(WindowViewModelsContext{{}, shop.WindowViewModelList.at(0)});
      },
      [] {
        const auto& shop = core::Context::Services<GoodsManager>();
        core::Open<ShopNewBeastAnimalDialog>(GoodsViewModelContext{{}, shop.GetGoodsViewModel(1)});
      }};
  // Covers four cases, as each dialog is tried with its goods remaining and with its goods removed
  // before the window.
  for (const bool goodsRemain : {true, false}) {
    for (const auto open : openers) {
      offer();
      open();
      Run(1);
      // The same offer arrives once more and must not close the dialog, because nothing has ended.
      offer();
      Run(0.1);
      EXPECT_NE(core::Dialog<>::GetTop(), nullptr);
      if (!goodsRemain) Push("shop.goods.sync", "{}");
      Push("game.shop.sync", "{}");
      Run(0.1);
      // The message is open at this point but does not count as the top dialog, so null means that
      // the offer is closed.
      EXPECT_EQ(core::Dialog<>::GetTop(), nullptr);
      EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
      core::Dialog<>::CloseAllDialogs();
    }
  }
  // A sold-out offer shows what the player owns.
  offer();
  openers[0]();
  // Both goods are sold before the offer ends, so there is nothing left to sell and no reason to
  // close the dialog.
  for (const int goods : {1, 2})
    Push("game.goods.change", fmt::format(R"({{"goodsId": {}, "buyLeft": 0}})", goods));
  Push("game.shop.sync", "{}");
  Run(1);
  EXPECT_TRUE(core::IsOpen<ShopSpringDialog>());
  core::Dialog<>::CloseAllDialogs();
}

}  // namespace
}  // namespace racer::economy
