/*
 * Plays the career road and the season pass through client and local server together. A test
 * changes the server's player with Give, a push or a purchase, lets time run with Play so that the
 * change reaches the client, and then compares the managers with the open screens. Claims are
 * mostly made by tapping a row's button, so layout, animation and request are covered in one go.
 * The bar calculation of the road is tested alone, without a player.
 */
#include "core/dialog/tips_dialog.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/res_detail_dialog.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "progression/battle_pass/battle_pass_entry.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/battle_pass/battle_pass_screens.h"
#include "progression/battle_pass/bp_tier_reward.h"
#include "progression/career_road/career_road_bg_vm.h"
#include "progression/career_road/career_road_cells.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/career_road/career_road_screens.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/progression/battle_pass.h"
#include "support/served_player_test.h"

// The career road and the season pass, against the local server.
namespace racer::progression {
namespace {

using core::Context;
using economy::RewardStatus;

// The first three are item ids for Give, while PassGoods is what ActivatePass takes.
constexpr int Experience = 501, Trophy = 601, Points = 701, PassGoods = 1201;

class RoadAndPassTest : public test::ServedPlayerTest {
 protected:
  // Changes the balance on the server, not in the client. The Play at the end is needed for the
  // client to receive the new balance before the test reads it.
  void Give(int item, std::int64_t count) {
    server::Rewards changes;
    server::AddReward(changes, item, count);
    server::ChangeBalances(GetServerPlayer(), changes);
    Play(1.2);
  }
  static int GetCoins() { return economy::ResHandler::GetResCnt(core::ResType::Coin); }
  static BattlePassManager& GetPass() { return Context::Services<BattlePassManager>(); }
  // Taps the claim button, `element`, of the first row that shows one.
  template <class Row>
  void Claim(const char* dialog, const char* element) {
    // The dialog must be open and each row must contain `element`, since neither lookup is checked
    // for null.
    for (const Row* row : core::FindOpenNamed(dialog)->GetObject().GetComponentsInChildren<Row>()) {
      const engine::SceneObject* const claim = row->GetObject().Find(element);
      // Rows keep their button object even when it is hidden, so finding it does not mean that the
      // row can be claimed.
      if (!claim->IsActiveInHierarchy()) continue;
      Tap(GetCenter(*claim));
      // One call makes one claim. The wait covers the request, its answer and the animation, so a
      // test can read the new state right after the call.
      return Play(2);
    }
    // Marks the test as failed but lets it run on, so a test that ends with Claim needs no further
    // check.
    ADD_FAILURE() << "no row has a claim button";
  }
};

TEST_F(RoadAndPassTest, ClaimingRoadRowClaimsAllBelow) {
  auto& road = Context::Services<CareerRoadMgr>();
  EXPECT_FALSE(road.ContainClaimable());
  Give(Trophy, 45);
  // 45 trophies reach row 4 and not row 5, which stays locked to the end of the test.
  EXPECT_EQ(road.GetAllowClaimIndex(), 4);
  EXPECT_TRUE(road.ContainClaimable());
  EXPECT_EQ(CareerRoadHandler::ConfigByTrophy(45)->Index, 4);
  // A count below the first row has no row at all, so callers must expect null.
  EXPECT_EQ(CareerRoadHandler::ConfigByTrophy(-1), nullptr);

  core::Open<CareerRoadDialog>(CareerRoadDialogContext());
  Play(0.2);
  core::Bus().Publish(core::EventStateReceived{});  // while it still scrolls to the player
  Play(2);
  const int coins = GetCoins();
  Claim<CareerRoadCellViewRwd>("CareerRoadDialog", "claimGroup");
  const int claimed = road.GetClaimIndex();
  EXPECT_GT(claimed, 0);
  // The button tapped may belong to a row above row 0. Claiming row n also claims rows 0 to n - 1,
  // so the whole range must be Claimed.
  for (int row = 0; row <= claimed; ++row) {
    EXPECT_EQ(road.GetRewardStatus(row), RewardStatus::Claimed);
  }
  // The limit of 3 ends the loop if a claim makes no progress; the check of the claim index then
  // fails instead of the test hanging.
  for (int i = 0; i < 3 && road.ContainClaimable(); ++i) {
    Claim<CareerRoadCellViewRwd>("CareerRoadDialog", "claimGroup");
  }
  EXPECT_GT(GetCoins(), coins);
  EXPECT_EQ(road.GetClaimIndex(), 4);
  EXPECT_EQ(road.GetRewardStatus(5), RewardStatus::Locked);
}

TEST_F(RoadAndPassTest, PlayerAtAnEndOfTheRoadIsInView) {
  // The loop visits the start of the road with 0 trophies, then its far end with 9000.
  for (const int trophies : {0, 9000}) {
    Give(Trophy, trophies);
    // Moves the claim index up to the last row reached, so that no reward is left to claim when
    // the road opens.
    server::ChangePush(GetServerPlayer(), server::Events::CareerRoadSync,
                       [](auto& road) { road.set_claimindex(road.allowclaimindex()); });
    Play(0.1);
    core::Open<CareerRoadDialog>(CareerRoadDialogContext());
    Play(2);
    const auto& dialog = core::FindOpenNamed("CareerRoadDialog")->GetObject();
    for (const char* button : {"topButton", "bottomButton"}) {
      // Both buttons must be fully transparent, at either end of the road.
      EXPECT_EQ(dialog.Find(button)->GetComponent<engine::CanvasGroup>()->GetAlpha(), 0)
          << button << " at " << trophies;
    }
    core::Close<CareerRoadDialog>();
  }
}

TEST_F(RoadAndPassTest, ClaimedItemIsPresentedAlthoughPlayerLeavesRoad) {
  constexpr int Rocket = 8;  // the first row with a reward that is presented
  Give(Trophy, 95);
  core::Open<CareerRoadDialog>(CareerRoadDialogContext());
  Play(2);
  // Claims through the manager instead of a tap, so row 8 need not be scrolled into view.
  Context::Services<CareerRoadMgr>().ClaimReq(Rocket);
  Play(0.3);
  // The claim is still being presented at this point. Closing the road now must bring up the
  // detail dialog and not drop it.
  EXPECT_FALSE(core::IsOpen<economy::ResDetailDialog>());
  core::Close<CareerRoadDialog>();
  Play(0.1);
  EXPECT_TRUE(core::IsOpen<economy::ResDetailDialog>());
}

TEST(CareerRoadBgTest, TrophiesFillTheBarBetweenMarkers) {
  const CareerRoadCfg low{.Trophy = 0}, middle{.Index = 1, .Trophy = 10},
      high{.Index = 2, .Trophy = 30};
  const std::vector<CareerRoadColorCfg> colors{{.Start = 0, .End = 2}, {.Start = 2, .End = 3}};
  // Each row has its config, its height and the offset of its marker within the row. The last
  // three numbers are the space before the rows, the space after them and the gap between two
  // rows.
  const auto ground = CareerRoadBgVm::Create(
      {{&low, 100, 50}, {&middle, 200, 100}, {&high, 100, 50}}, colors, 20, 30, 10);
  // The rows start at 20, 130 and 340, which puts their markers at 70, 230 and 390. The slider
  // runs from the first marker to the last, so it starts at 70 and is 390 - 70 = 320 long.
  EXPECT_EQ(ground.TotalHeight, 20 + 100 + 10 + 200 + 10 + 100 + 30);
  EXPECT_EQ(ground.GetSliderStart(), 70);
  EXPECT_EQ(ground.GetSliderSize(), 320);
  EXPECT_EQ(ground.CalSliderValue(0), 0);
  // Counts outside the road are clamped to the ends of the bar, 0 and 1.
  EXPECT_EQ(ground.CalSliderValue(-5), 0);
  EXPECT_EQ(ground.CalSliderValue(9999), 1);
  float before = 0;
  // One more trophy must always move the bar, also across the marker at 10 where the scale
  // changes: 10 trophies span the first 160 units and 20 trophies the next 160.
  for (int trophies = 1; trophies <= 30; ++trophies) {
    EXPECT_GT(ground.CalSliderValue(trophies), before) << trophies;
    before = ground.CalSliderValue(trophies);
  }
  // The colour bands must cover the full height of 470, with the outer spaces and the gaps
  // included, or a strip would stay unpainted.
  float height = 0;
  for (const auto& band : ground.ColorRangeList) height += band.Height;
  EXPECT_EQ(height, ground.TotalHeight);
  // Without rows the bar has no length to divide by, and the result must still be 0.
  EXPECT_EQ(CareerRoadBgVm::Create({}, colors, 0, 0, 0).CalSliderValue(5), 0);
}

TEST_F(RoadAndPassTest, PaidRewardsOfPassNeedPurchase) {
  Give(Points, 320);
  const LocalBpPtr pass = GetPass().GetNowBp();
  EXPECT_EQ(pass->BpLv, 3);
  EXPECT_FALSE(pass->IsPaid());
  // The same step is asked for in both tracks: 320 points open the free reward, while the paid one
  // waits for the purchase.
  EXPECT_EQ(pass->GetStatus(BPType::Normal, 2), RewardStatus::CanClaim);
  EXPECT_EQ(pass->GetStatus(BPType::Advance, 2), RewardStatus::Locked);
  EXPECT_TRUE(GetPass().HasCanClaimedReward(pass->Sid));
  EXPECT_EQ(GetPass().GetBpRewardStatus(pass->Sid, BPType::Normal, 2), RewardStatus::CanClaim);
  // A season id other than the current one gives Locked, not an error.
  EXPECT_EQ(GetPass().GetBpRewardStatus(pass->Sid + 1, BPType::Normal, 2), RewardStatus::Locked);

  // The screen shows each new step in turn, and allows no claims until it is done.
  GetPass().ShowPass();
  Play(5);
  EXPECT_EQ(GetPass().DisplayedLv, 2);
  // Goes from the first step up to its parent to get all steps as siblings, because the last one
  // draws the end of the line.
  const auto& steps = core::FindOpenNamed("BattlePassDialog")
                          ->GetComponentInChildren<BpTierReward>()
                          ->GetObject()
                          .GetParent()
                          ->GetChildren();
  EXPECT_EQ(steps.back()->Find("endObj")->GetTransform().GetLocalScale().x, 1)
      << "the line must end at the last step";
  Claim<BpRewardItem>("BattlePassDialog", "claimPlate");
  const auto& states = GetPass().GetNowBp()->FreeClaimState;
  // On the pass a tap claims a single reward, unlike the road, where it takes the rows below as
  // well.
  EXPECT_EQ(std::ranges::count_if(
                states, [](const auto& state) { return state.second == RewardStatus::Claimed; }),
            1);

  // The purchase is made on the server while the screen is open, so the screen has to update
  // itself: paid rewards unlock and the offer button goes.
  server::ActivatePass(GetServerPlayer(), PassGoods);
  Play(1);
  EXPECT_TRUE(GetPass().GetNowBp()->IsPaid());
  EXPECT_EQ(GetPass().GetNowBp()->GetStatus(BPType::Advance, 2), RewardStatus::CanClaim);
  EXPECT_FALSE(core::FindOpenNamed("BattlePassDialog")->GetObject().Find("activate")->IsActive());
}

TEST_F(RoadAndPassTest, PurchasedPassIsNotOfferedAgain) {
  Give(Points, 320);
  GetPass().ShowPass();
  Play(0.3);
  // At 0.3 the new steps are still being shown. The purchase arrives in the middle of that, and
  // the end of the sequence must not bring the offer button back.
  server::ActivatePass(GetServerPlayer(), PassGoods);
  Play(3);
  EXPECT_FALSE(core::FindOpenNamed("BattlePassDialog")->GetObject().Find("activate")->IsActive());
}

TEST_F(RoadAndPassTest, RewardThatHidesNewStepsLeavesPassUsable) {
  constexpr int Crown = 3420;
  Give(Points, 320);
  GetPass().ShowPass();
  Play(0.5);
  // Opens the detail dialog over the pass while its steps are still running. If the interrupted
  // sequence never finished, claims would stay blocked and the Claim below would find no button.
  economy::ResAnimHandler::ShowAnim({{Crown, 1}}, pb::ResourceAnimationNone);
  Play(4);
  core::FindOpen<economy::ResDetailDialog>()->OnConfirmClick();
  Play(1);
  Claim<BpRewardItem>("BattlePassDialog", "claimPlate");
  const auto& states = GetPass().GetNowBp()->FreeClaimState;
  EXPECT_TRUE(std::ranges::any_of(
      states, [](const auto& state) { return state.second == RewardStatus::Claimed; }));
}

TEST_F(RoadAndPassTest, PassOpensBeforeFirstStepIsReached) {
  const int season = GetPass().GetNowBp()->Sid + 1;
  // Both pushes come before the screen opens, so it meets a season that was first seen at level 0
  // and already stands at level 3.
  for (const int level : {0, 3}) {
    net::ReceivePush(
        "game.battlepass.sync",
        fmt::format(R"({{"sid": {}, "bpLv": {}, "bpLvMaxProg": 100}})", season, level));
  }
  GetPass().ShowPass();
  Play(4);
  EXPECT_TRUE(core::IsOpen<BattlePassDialog>());
}

TEST_F(RoadAndPassTest, RewardOfNextStepFollowsTheServer) {
  // The server marks step 4 as claimable although the level is 3. The screen must follow that
  // state and not work it out from the level. Claim reports the failure if no button appears.
  net::ReceivePush("game.battlepass.sync",
                   fmt::format(R"({{"sid": {}, "bpLv": 3, "freeClaimState": {{"4": 1}}}})",
                               GetPass().GetNowBp()->Sid));
  GetPass().ShowPass();
  Play(5);
  Claim<BpRewardItem>("BattlePassDialog", "claimPlate");
}

TEST_F(RoadAndPassTest, RewardsBeyondLastStepFollowTheServer) {
  const struct {
    int gifts;
    bool isPaid;
    const char* tip;  // says why there are no gifts
  } cases[] = {
      {0, false, "tip_bp_des_bonus_purchas"}, {0, true, "label_bp_bonus_tier"}, {2, false}};
  Show(R"(<Use template="pass/extra_reward" name="gifts"/>)");
  ignoresRequests = true;
  for (const auto& test : cases) {
    // Works on a copy, so the manager's own pass keeps its values from case to case.
    LocalBP pass = *GetPass().GetNowBp();
    pass.ExtraCnt = test.gifts;
    // A pass counts as paid when PaidSeason equals its own season id; 0 matches no purchase.
    pass.PaidSeason = test.isPaid ? pass.Sid : 0;
    Find<BattlePassExtraRewardPanel>("gifts").RefreshView(
        {GetPass().GetConfig(), std::make_shared<LocalBP>(pass), pass.BpLv});
    EXPECT_EQ(screen->Find("claimPlate")->IsActive(), test.gifts > 0);
    // Removes the tip of the case before, so that a tip found after the tap belongs to this case.
    core::Close<core::TipsDialog>();
    Tap(GetCenter(*screen->Find("card")));
    const auto* const tip = core::FindOpen<core::TipsDialog>();
    // Checks both directions: a tip must appear without gifts and must not appear with them.
    // Stopping here also avoids reading a missing one.
    ASSERT_EQ(tip != nullptr, test.tip != nullptr);
    if (tip) {
      EXPECT_EQ(tip->GetObject().Find("label")->GetComponent<engine::Text>()->GetText(),
                engine::Localise(test.tip));
    }
    Play(1);
  }
}

TEST_F(RoadAndPassTest, PassEntryLightsUpForCompletedStep) {
  Give(Experience, 2000);
  Give(Points, 320);
  Show(R"(<Use template="home/pass_entry" name="entry"/>)");
  // The points that complete the first step are the exact limit: one less leaves the entry dark,
  // the limit itself lights it.
  const std::int32_t first = GetPass().GetConfig()->BpLvCfg.front().UnlockAllExp;
  const auto isLit = [&](std::int32_t points) {
    Find<BattlePassEntry>("entry").SetUpdateOriginValue(points);
    return screen->Find("claimableStatus")->IsActive();
  };
  EXPECT_FALSE(isLit(first - 1));
  EXPECT_TRUE(isLit(first));
}

TEST_F(RoadAndPassTest, SeasonEndShowsNextPassAndClosesOffer) {
  const auto getTitle = [] {
    return core::FindOpenNamed("BattlePassDialog")
        ->GetObject()
        .Find("title")
        ->GetComponent<engine::Text>()
        ->GetText();
  };
  GetPass().ShowPass();
  GetPass().ShowOffer();
  Play(1);
  // Has to be read before the push, because the same open dialog then takes the title of the next
  // season.
  const std::string title = getTitle();
  const int next = GetPass().GetNowBp()->Sid + 1;
  net::ReceivePush("game.battlepass.sync",
                   fmt::format(R"({{"sid": {}, "bpLv": 1, "bpLvMaxProg": 100}})", next));
  Play(0.5);
  // The offer belongs to the season that ended, so it closes, while the pass screen stays open and
  // is read again below.
  EXPECT_FALSE(core::IsOpen<BattlePassPayDialog>());
  EXPECT_NE(getTitle(), title);
}

}  // namespace
}  // namespace racer::progression
