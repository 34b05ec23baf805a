/*
 * Checks how the client presents rewards that the server sends: a dialog reveals them one after
 * the other, then icons carry the gains to the currency counters. Give sends a request through the
 * socket client to the route registered here, while other tests hand raw JSON to ReceivePush. The
 * balance in ResHandler changes before the counters do, and several checks look into that gap. The
 * amount of game time that passes between a push and a check is therefore part of the test.
 */
#include "core/dialog/dialog.h"
#include "core/kits/string_kit.h"
#include "economy/collect/collect_item.h"
#include "economy/collect/collector_manager.h"
#include "economy/collect/resource_ui_updater.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/res_detail_dialog.h"
#include "engine/text/text.h"
#include "net/push/receive_push.h"
#include "net/ws/ws_client.h"
#include "progression/player/player_screens.h"
#include "roster/athletes/athlete.h"
#include "server/items.h"
#include "server/route.h"
#include "support/game_test.h"
#include "ui/home/home_ui.h"
#include "ui/items/res_display_handler.h"
#include "ui/items/reward_data_ext.h"

namespace racer::economy {
namespace {

using core::ResType;

// Grants what the request lists, as at the end of a league.
constexpr SocketEvent<pb::ItemChangeResp, No> Grant{"test.grant"};
const server::Route grant(
    Grant, +[](server::Player& player, const server_api_params::ItemChangeResp& request) {
      server::Grant(player, request.changes(), net::ItemChangeType::PvpLeagueType);
    });

// A player at home who receives rewards from the server.
class ReceivedRewardsTest : public test::GameTest {
 protected:
  // Dialogs that open by themselves after the start are closed here, because they could cover the
  // home or be mistaken for the dialogs that the tests look for.
  ReceivedRewardsTest() {
    engine::Scene::Instance().Load("First");
    EXPECT_TRUE(WaitFor(IsHome));
    Run(5);
    core::Dialog<>::CloseAllDialogs();
  }
  // The list must not be empty, and its first entry must change its own balance, because the
  // arrival is recognised by that balance. With {201, 500} in front, the wait ends as soon as the
  // count of 201 differs from the value read before sending.
  void Give(const std::vector<core::RewardData>& rewards) {
    pb::ItemChangeResp request;
    ui::RewardDataExt::ToReward(rewards, *request.mutable_changes());
    const auto before = ResHandler::GetResCnt(rewards.front().ItemId);
    net::WsClient::Instance().SendEvent(Grant, request);
    EXPECT_TRUE(WaitFor([&] { return ResHandler::GetResCnt(rewards.front().ItemId) != before; }));
    SyncWithServer(0);
  }
  // Searches inactive objects as well and takes the first counter of the type. The fallback text
  // cannot equal a formatted number, so a missing counter fails the comparison.
  static std::string ReadCounter(ResType type) {
    for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
      for (const auto* counter : root->GetComponentsInChildren<CurrencyUpdater>(true)) {
        if (counter->GetResourceType() != type) continue;
        return counter->GetObject().Find("currencyText")->GetComponent<engine::Text>()->GetText();
      }
    }
    return "no counter";
  }
  // The parameter less is a gain that the counter must not show yet. With a balance of 900 and a
  // gain of 500, the result is the text for 400.
  static std::string GetBalance(ResType type, int less = 0) {
    return core::StringKit::NumberFormat(ResHandler::GetResCnt(type) - less);
  }
  static bool IsHomeShowing() { return ui::HomeUI::InsHome()->OnShowing(); }
};

// No athlete has this id, so the dialog must confirm and close without a click.
TEST_F(ReceivedRewardsTest, MissingAthleteIsSkipped) {
  constexpr int Nobody = 9903;
  bool isConfirmed = false;
  ResDetailCtx ctx;
  ctx.RewardData = {Nobody, 1};
  ctx.OnConfirmAction = [&] { isConfirmed = true; };
  core::Open<ResDetailDialog>(std::move(ctx));
  EXPECT_TRUE(WaitFor([&] { return isConfirmed; }));
  EXPECT_FALSE(core::IsOpen<ResDetailDialog>());
}

// The reward names the athlete by its own id, 9903, and the model is known only from the athlete's
// data, which comes a moment later. The reveal has to wait for it and then show model 1002.
TEST_F(ReceivedRewardsTest, AthleteMayArriveAfterItsReward) {
  net::ReceivePush("game.item.change",
                   R"({"rewardType": 19, "changes": [{"itemId": 9903, "itemCnt": 1}]})");
  Run(1);
  net::ReceivePush("game.athlete.info.change",
                   R"({"athleteInfo": [{"id": 9903, "athleteBasicInfo": {"modelId": 1002}}]})");
  Run(2);
  const std::string species = ui::ResDisplayHandler::ModelAddress(1002);
  const engine::SceneObject* const model = engine::Scene::Instance().Find(species + "(Clone)");
  ASSERT_TRUE(model);
  EXPECT_TRUE(model->IsActiveInHierarchy());
}

TEST_F(ReceivedRewardsTest, NewRewardsAreRevealedThenFlyToCounters) {
  const std::size_t athletes = core::Context::Services<roster::Athlete>().AthleteInfoDict.size();
  Give({{201, 500}, {101, 30}, {901, 7}, {1201, 2}, {501, 3}, {122, 1}, {3420, 1}, {1002, 1}});
  EXPECT_TRUE(WaitFor([] { return core::IsOpen<ResDetailDialog>(); }));
  EXPECT_EQ(core::Context::Services<roster::Athlete>().AthleteInfoDict.size(), athletes + 1);
  EXPECT_FALSE(IsHomeShowing());

  std::string names;
  // The dialog is looked up again in each round, because a confirmation either leads to the next
  // reward or ends the series. The eight names must come in the order of the granted list.
  while (auto* const reveal = core::FindOpen<ResDetailDialog>()) {
    Run(4);
    // The name may stand in either label, so the active one is read.
    for (const char* name : {"animalName", "itemNameText"}) {
      const engine::SceneObject* label = reveal->GetObject().Find(name);
      if (label->IsActiveInHierarchy())
        names += label->GetComponent<engine::Text>()->GetText() + ";";
    }
    // The home appears only after the last reward, because rewards that arrive in the meantime are
    // queued.
    if (names.find("Crown") == std::string::npos) EXPECT_FALSE(IsHomeShowing());
    reveal->OnConfirmClick();
  }
  EXPECT_EQ(names, "Coins;Milk;Gems;Arena tickets;Experience;Rocket (race item);Crown;Waddles;");
  Run(0);
  EXPECT_TRUE(IsHomeShowing());

  // The counters start from the previous balance.
  const std::pair<ResType, int> gains[] = {
      {ResType::Coin, 500}, {ResType::Milk, 30}, {ResType::GreenGem, 7}};
  // The balance already contains the gains, but the icons have not landed.
  for (const auto& [type, gain] : gains) EXPECT_EQ(ReadCounter(type), GetBalance(type, gain));
  Run(1);
  for (const auto& [type, gain] : gains) EXPECT_EQ(ReadCounter(type), GetBalance(type, gain));
  // Coins that the player spends while the icons fly must not reappear in the counter.
  const int coins = ResHandler::GetResCnt(ResType::Coin) - 250;
  // Doubled braces are literal ones in the format string. The new balance is 250 below the current
  // one.
  net::ReceivePush("game.item.sync", fmt::format(R"({{"currencyBalance": {{"201": {}}}}})", coins));
  Run(4);
  EXPECT_EQ(ResHandler::GetResCnt(ResType::Coin), coins);
  for (const auto& [type, gain] : gains) EXPECT_EQ(ReadCounter(type), GetBalance(type));
}

// The counter found at the start must be found again after a visit to the shop, whose own counter
// for milk stays in the scene.
TEST_F(ReceivedRewardsTest, IconsFlyToCounterOfOpenTab) {
  const auto find = [] { return CollectorManager::Instance().FindCollectUIUpdater(ResType::Milk); };
  const ICollectUIUpdater* const counter = find();
  for (const auto tab : {net::ModuleType::Shop, net::ModuleType::Pvp}) {
    ui::HomeUI::InsHome()->ModuleShowImmediately(tab);
    Run(0.5);
  }
  EXPECT_EQ(find(), counter) << "must not choose the counter in the shop";
}

TEST_F(ReceivedRewardsTest, LevelUpIsCelebratedOnceAfterExperienceArrives) {
  // The balance may arrive some frames before the rewards.
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"501": 60}})");
  Run(0.1);
  net::ReceivePush("game.item.change",
                   R"({"rewardType": 19, "changes": [{"itemId": 501, "itemCnt": 60}]})");
  Run(1);
  // The 60 points are in the balance by now, but the celebration must wait until the reward has
  // been presented.
  EXPECT_FALSE(core::IsOpen<progression::PlayerLevelUpgradeDialog>());
  Run(7);
  auto* const dialog = core::FindOpenNamed("PlayerLevelUpgradeDialog");
  ASSERT_TRUE(dialog);
  EXPECT_EQ(dialog->GetObject().Find("level")->GetComponent<engine::Text>()->GetText(), "3");
  dialog->Close();
  Run(1);
  EXPECT_FALSE(core::IsOpen<progression::PlayerLevelUpgradeDialog>());
}

}  // namespace
}  // namespace racer::economy
