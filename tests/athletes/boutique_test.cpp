/*
 * Drives the boutique dialog with a served player: a test sets the coin balance, opens the dialog,
 * taps its buttons by object name and checks which objects are visible as time is played. A draw
 * goes from the tapped button through the server's answer to an event of BoutiqueMgr and then to
 * the prizes, which are tapped away one by one. Some tests hold the answer back with
 * ignoresRequests and then grant a prize, refuse the request or change balances themselves. Coins
 * must be set before the tap, because the game sends no request without enough of them.
 */
#include "athletes/boutique/boutique_dialog.h"
#include "athletes/boutique/boutique_rate_dialog.h"
#include "athletes/widgets/late_results.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/screen/sub_scene.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/resources_screens.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "net/ws/ws_client.h"
#include "server/items.h"
#include "support/served_player_test.h"
#include "ui/items/res_display_handler.h"
#include "ui/loading/loading_base.h"

namespace racer::athletes {
namespace {

constexpr int EventCoins = 801, Gem = 901, Milk = 101;

class BoutiqueTest : public test::ServedPlayerTest {
 protected:
  BoutiqueTest() { engine::SceneObject::Create("subScenes").AddComponent<core::SubSceneManager>(); }

  void SetCoins(std::int64_t count) {
    server::Rewards change;
    // ChangeBalances takes a difference, not a new total: going from 300 coins to 100 adds -200.
    server::AddReward(change, EventCoins,
                      count - server::GetBalance(GetServerPlayer(), EventCoins));
    server::ChangeBalances(GetServerPlayer(), change);
    Play(0.1);
  }
  BoutiqueDialog& OpenShop() {
    core::Open<BoutiqueDialog>(BoutiqueCtx());
    Play(0.5);
    return *core::FindOpen<BoutiqueDialog>();
  }
  // Waits until the next prize can be tapped away.
  void AwaitPrize(BoutiqueDialog& dialog) {
    // A failed ASSERT returns from this helper only, so the calling test goes on with its next
    // line.
    ASSERT_TRUE(PlayUntil([&] { return IsShown(dialog, "continueText"); }, 8));
    Play(0.6);
  }
  static bool IsShown(const engine::Component& dialog, std::string_view name) {
    // The name must exist in the dialog, because the result of Find is dereferenced.
    return dialog.GetObject().Find(name)->IsActiveInHierarchy();
  }
  static std::string GetText(const engine::Component& dialog, std::string_view name) {
    return dialog.GetObject().Find(name)->GetComponent<engine::Text>()->GetText();
  }
};

TEST_F(BoutiqueTest, TenDrawsShowAllRewardsAndConversions) {
  // Gives the player all clothes, so that the boutique converts the clothes that are drawn.
  server::Rewards owned;
  const auto& pool = BoutiqueMgr::Config().ClawSkinRatioCfg;
  for (const net::RewardRatio& row : pool) {
    const auto type = core::RewardData{row.Id, 1}.GetMainType();
    if (type == core::ResMainType::Skin || type == core::ResMainType::Fashion) {
      server::AddReward(owned, row.Id, 1);
    }
  }
  server::ChangeBalances(GetServerPlayer(), owned);
  SetCoins(900);
  BoutiqueDialog& dialog = OpenShop();
  // Copies the result of the draw for the checks below. The keys of repeated are positions in the
  // draw, 0 to 9, not item ids.
  struct Listener : engine::Tracked {
    void OnDrawn(const std::vector<core::RewardData>& rewards, const TransformItems& items) {
      given = rewards;
      repeated = items;
    }
    std::vector<core::RewardData> given;
    TransformItems repeated;
  } listener;
  // Subscribes before the tap, because the ten rewards are expected as soon as TapOn returns.
  core::Context::Services<BoutiqueMgr>().Listener.OnCaptureSkinComplete +=
      engine::Bind<&Listener::OnDrawn>(&listener);

  TapOn(dialog, "many");
  EXPECT_FALSE(IsShown(dialog, "many"));
  ASSERT_EQ(listener.given.size(), 10u);
  // Without any conversion, the loop would see the "repeated" label only in its hidden state.
  ASSERT_GT(listener.repeated.size(), 0u);
  for (int i = 0; i < 10; ++i) {
    SCOPED_TRACE(i);
    AwaitPrize(dialog);
    EXPECT_EQ(GetText(dialog, "itemNameText"),
              ui::ResDisplayHandler::GetNameText(listener.given[i].ItemId));
    EXPECT_EQ(IsShown(dialog, "repeated"), listener.repeated.contains(i));
    TapOn(dialog, "tap");
  }
  EXPECT_TRUE(PlayUntil([&] { return IsShown(dialog, "many"); }, 2));
  EXPECT_TRUE(dialog.Closable());
  // The price and the coins from conversions must both have reached the client.
  EXPECT_EQ(economy::ResHandler::GetResCnt(EventCoins),
            server::GetBalance(GetServerPlayer(), EventCoins));
}

TEST_F(BoutiqueTest, ShelfShowsPossiblePrizesUntilDraw) {
  SetCoins(100);
  BoutiqueDialog& dialog = OpenShop();
  const engine::SceneObject& shelf = *engine::Scene::Instance().Find("shelf");
  const auto prizes = shelf.GetComponentsInChildren<ui::LoadingBase>();
  EXPECT_EQ(prizes.size(), 3u);
  std::set<std::string> possible;
  // Any row of the pool may be on the shelf, so the addresses of all rows are collected.
  for (const net::RewardRatio& row : BoutiqueMgr::Config().ClawSkinRatioCfg) {
    possible.insert(ui::ResDisplayHandler::ModelAddress(row.Id));
  }
  for (const ui::LoadingBase* prize : prizes) EXPECT_TRUE(possible.contains(prize->address));

  TapOn(dialog, "one");
  ASSERT_TRUE(PlayUntil([&] { return IsShown(dialog, "continueText"); }, 8));
  EXPECT_FALSE(shelf.IsActiveInHierarchy());
}

TEST_F(BoutiqueTest, SlowFrameDoesNotRevealPrizeBeforeCurtainCloses) {
  SetCoins(100);
  BoutiqueDialog& dialog = OpenShop();
  ignoresRequests = true;  // the prize arrives after the slow frame
  TapOn(dialog, "one");
  // The clock jumps 3 s in one step while the draw is still unanswered. The grant below then takes
  // the place of the answer.
  engine::Time::AdvanceManualClock(3);
  server::Rewards prize;
  server::AddReward(prize, Milk, 80);
  server::Grant(GetServerPlayer(), prize, net::ItemChangeType::ClawSkinItem);
  Play(0.1);
  // The shelf must still be there just after the prize has arrived, although the clock is already
  // 3 s further.
  EXPECT_TRUE(engine::Scene::Instance().Find("shelf")->IsActive());
  EXPECT_TRUE(PlayUntil([&] { return IsShown(dialog, "continueText"); }, 8));
}

TEST_F(BoutiqueTest, OddsOfAthletesShowNoCount) {
  constexpr int Sunny = 102;
  auto& cell = engine::Instantiate(engine::RequireTemplate("boutique/rate_cell"));
  auto& prize = cell.Require<BoutiqueAnimalItem>();
  prize.Setup({Sunny, 1, 300});
  EXPECT_EQ(GetText(prize, "nameText"), "Sunny");
  // The same cell is set up again, so the new name must replace the old one completely.
  prize.Setup({Milk, 80, 300});
  EXPECT_EQ(GetText(prize, "nameText"), "Milk x80");
}

TEST_F(BoutiqueTest, DrawAnimationResumesAfterOtherDialog) {
  SetCoins(100);
  BoutiqueDialog& dialog = OpenShop();
  TapOn(dialog, "one");
  dialog.InactiveDialog();
  // The draw must neither finish nor get lost in these 4 s: its prize is awaited only after the
  // dialog is active again.
  Play(4);
  dialog.ActiveDialog();
  AwaitPrize(dialog);
  TapOn(dialog, "tap");
  EXPECT_TRUE(PlayUntil([&] { return IsShown(dialog, "one"); }, 2));
}

TEST_F(BoutiqueTest, RefusedOrUnansweredDrawDoesNotLockShop) {
  SetCoins(200);
  BoutiqueDialog& dialog = OpenShop();
  ignoresRequests = true;
  TapOn(dialog, "one");
  // The shop gives up waiting between 9 s and 13 s after the tap: it is still locked here and must
  // be free within the next 4 s.
  Play(9);
  EXPECT_FALSE(dialog.Closable());
  EXPECT_TRUE(PlayUntil([&] { return dialog.Closable() && IsShown(dialog, "one"); }, 4));
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  RefuseIgnoredRequest(server::Events::ClawRandomSkinReward);

  // Removes coins on the server only, so that the server refuses the draw.
  server::Rewards loss;
  server::AddReward(loss, EventCoins, -200);
  // With no session, the change is not sent to the client, which still counts 200 coins and
  // therefore sends the request. The session must be back before the tap.
  GetServerPlayer().session = nullptr;
  server::ChangeBalances(GetServerPlayer(), loss);
  GetServerPlayer().session = &GetSession();
  TapOn(dialog, "one");
  EXPECT_TRUE(PlayUntil([&] { return dialog.Closable() && IsShown(dialog, "one"); }, 4));

  // Without enough coins, the game sends no request.
  SetCoins(99);
  TapOn(dialog, "one");
  // Checked without playing any time, because the buttons must not even disappear for a moment.
  EXPECT_TRUE(dialog.Closable());
  EXPECT_TRUE(IsShown(dialog, "one"));
  // An empty grant must not lock the shop.
  net::ReceivePush("game.item.change", R"({"rewardType": 22})");
  EXPECT_TRUE(PlayUntil([&] { return IsShown(dialog, "one"); }, 4));
  // Nor may it be announced in the lobby if the player has left the shop.
  dialog.Close();
  core::Context::Services<BoutiqueMgr>().OnDrawn({}, {});
  core::Context::Services<LateResults>().ShowNext();
  EXPECT_FALSE(core::IsOpen<economy::RewardListDialog>());
}

TEST_F(BoutiqueTest, LostDrawIsInferredFromBalances) {
  // The changes are net amounts for a price of 100 coins. An owned item worth 20 coins gives -100
  // + 20 = -80, and one worth 150 gives +50. Coins also rise in the cases without a draw, but
  // there a gem was spent.
  const struct {
    const char* what;
    std::vector<std::pair<int, int>> changes;
    bool isDrawn;
    const char* shown;
  } cases[] = {
      {"bought something else", {{Gem, -1}, {Milk, 100}, {EventCoins, 20}}, false, "one"},
      {"converted gems to coins", {{Gem, -1}, {EventCoins, 20}}, false, "one"},
      {"drew an owned item that is worth less than the price", {{EventCoins, -80}}, true, "one"},
      {"drew an owned item that is worth more than the price",
       {{EventCoins, 50}},
       true,
       "continueText"}};
  // Covers the price in each round: the balance before the taps is 300, 320, 340 and 260.
  SetCoins(300);
  BoutiqueDialog& dialog = OpenShop();
  ignoresRequests = true;
  for (const auto& [what, changes, isDrawn, shown] : cases) {
    SCOPED_TRACE(what);
    TapOn(dialog, "one");
    server::Rewards all;
    for (const auto& [item, count] : changes) server::AddReward(all, item, count);
    server::ChangeBalances(GetServerPlayer(), all);
    Play(0.1);
    // The balances have to change before this point, because the connection is lost without an
    // answer to the draw and the state that follows is all the shop can judge by.
    net::WsClient::Instance().EventConnectionLost.Raise();
    core::Bus().Publish(core::EventStateReceived{});
    EXPECT_EQ(core::IsOpen<core::TipsDialog>(), !isDrawn);
    // Closes the tip of this round, or the next round would find it still open.
    core::Close<core::TipsDialog>();
    // The last case leaves a prize on the screen. A case added after it would first have to tap
    // that prize away.
    EXPECT_TRUE(PlayUntil([&] { return dialog.Closable() && IsShown(dialog, shown); }, 8));
  }
}

}  // namespace
}  // namespace racer::athletes
